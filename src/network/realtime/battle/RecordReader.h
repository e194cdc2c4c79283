#pragma once

#include <typeinfo>

#include "engine/realtime/Values.h"

namespace Vexil::Network::Nexar::Battle {

// Without its namespace.
std::string NameOfRecord(const std::type_info& record);
// How many entries a table or array has, for texts.
template <class Items>
std::string CountOf(const std::optional<Items>& items, const char* none = "null") {
  return items ? std::to_string(std::distance(items->begin(), items->end())) : none;
}

[[noreturn]] void ThrowUnreadable(const std::type_info& record, std::uint8_t key, const std::string& reason);
[[noreturn]] void ThrowKeyMissing(const std::type_info& record, std::uint8_t key);
[[noreturn]] void ThrowWrongType(const std::type_info& record, std::uint8_t key, const engine::Value& value,
                                 const engine::ValueType& wanted);

// Fills the fields of a record from one table of a message. A failure names the record and the key.
//
// A value must have the type of its field; Required<int>(key, field) reads another one, of which the field keeps the
// lowest bits. Null is a value only where the field can hold nothing: texts, and optional fields that aren't numbers.
template <class Source>
class RecordReader {
 public:
  template <class Record>
  RecordReader(const Record* /*record*/, const Source& source) : _record(typeid(Record)), _source(source) {}

  template <class Wire = void, class Field>
  void Required(engine::ByteKey key, Field& field) const {
    Fill<Wire>(key, At(key), field);
  }
  // The field keeps its value, and the answer is false, when the key is absent.
  template <class Wire = void, class Field>
  bool Optional(engine::ByteKey key, Field& field) const {
    const engine::Value* value = Look(key);
    if (value != nullptr) {
      Fill<Wire>(key, *value, field);
    }
    return value != nullptr;
  }

  // For values that need more than to be stored.
  template <class T>
  const T& Get(engine::ByteKey key) const {
    return Cast<T>(key, At(key));
  }
  // None when it is absent or null.
  template <class T>
  const T* Find(engine::ByteKey key) const {
    const engine::Value* value = Look(key);
    return value == nullptr || value->IsNull() ? nullptr : &Cast<T>(key, *value);
  }
  // From any number; 0 when it is absent.
  template <class T>
  T Number(engine::ByteKey key) const {
    const engine::Value* value = Look(key);
    try {
      return value == nullptr ? T() : value->Convert<T>();
    } catch (const std::exception& error) {
      ThrowUnreadable(_record, key, error.what());
    }
  }

 private:
  template <class Field>
  struct Content {
    using Type = Field;
    static constexpr bool CAN_BE_NULL = std::is_same_v<Field, std::string>;
  };
  template <class Field>
  struct Content<std::optional<Field>> {
    using Type = Field;
    static constexpr bool CAN_BE_NULL = !std::is_arithmetic_v<Field> && !std::is_enum_v<Field>;
  };
  template <class Type, bool IS_ENUM = std::is_enum_v<Type>>
  struct WireType {
    using Result = Type;
  };
  template <class Type>
  struct WireType<Type, true> {
    using Result = std::underlying_type_t<Type>;
  };

  const engine::Value* Look(std::uint8_t key) const { return _source.Look(key); }
  const engine::Value& At(std::uint8_t key) const {
    const engine::Value* value = Look(key);
    if (value == nullptr) {
      ThrowKeyMissing(_record, key);
    }
    return *value;
  }
  template <class T>
  const T& Cast(std::uint8_t key, const engine::Value& value) const {
    if (!value.Is<T>()) {
      ThrowWrongType(_record, key, value, engine::VALUE_TYPE<T>);
    }
    return value.Get<T>();
  }
  template <class Wire, class Field>
  void Fill(std::uint8_t key, const engine::Value& value, Field& field) const {
    using Type = typename Content<Field>::Type;
    using Sent = std::conditional_t<std::is_void_v<Wire>, typename WireType<Type>::Result, Wire>;
    if constexpr (Content<Field>::CAN_BE_NULL) {
      if (value.IsNull()) {
        field = Field();
        return;
      }
    }
    field = static_cast<Type>(Cast<Sent>(key, value));
  }

  const std::type_info& _record;
  const Source& _source;
};

}  // namespace Vexil::Network::Nexar::Battle
