#pragma once

#include <typeinfo>

#include "engine/realtime/Values.h"

namespace engine {

template <class T>
struct CustomType {
  static inline void (*Write)(WireWriter&, const T&) = nullptr;
  static inline T (*Read)(WireReader&) = nullptr;

  static void WriteOne(WireWriter& out, const T& value) {
    const std::size_t begin = out.BeginPart();
    Write(out, value);
    out.EndPart(begin);
  }
  static T ReadOne(WireReader& in) {
    WireReader part = in.ReadPart();
    return Read(part);
  }
  static void PrintOne(std::string& text, const T& value) {
    if constexpr (requires { value.ToText(); }) {
      text += value.ToText();
    } else {
      text += VALUE_TYPE<T>.Name;
    }
  }
};

// Checks the code and makes both types known to the decoder.
void AddCustomType(std::uint8_t code, const std::type_info& type, ValueType& one, ValueType& array);

// Makes a type of the program's known to the wire, alone and in arrays, under a code from 249 to 255. Registering it
// again is harmless. The reader gets exactly the bytes that were written: reading past them fails, and what it leaves
// is skipped. A type with ToText() shows it in logs.
template <class T>
void Register(std::uint8_t code, void (*write)(WireWriter&, const T&), T (*read)(WireReader&)) {
  using Custom = CustomType<T>;
  using Array = std::vector<T>;
  Custom::Write = write;
  Custom::Read = read;

  ValueType& one = VALUE_TYPE<T>;
  one.Write = [](WireWriter& out, const Value& value) { Custom::WriteOne(out, value.Get<T>()); };
  one.Read = [](WireReader& in) { return Value(Custom::ReadOne(in)); };
  one.Print = [](std::string& text, const Value& value, const Secrets&) { Custom::PrintOne(text, value.Get<T>()); };

  ValueType& array = VALUE_TYPE<Array>;
  array.Write = [](WireWriter& out, const Value& value) {
    const Array& items = value.Get<Array>();
    out.WriteLength(items.size());
    for (const T& item : items) {
      Custom::WriteOne(out, item);
    }
  };
  array.Read = [](WireReader& in) {
    Array items;
    for (std::size_t count = in.ReadCount(sizeof(std::uint16_t)); count > 0; --count) {
      items.push_back(Custom::ReadOne(in));
    }
    return Value(std::move(items));
  };
  array.Print = [](std::string& text, const Value& value, const Secrets&) {
    text += '[';
    for (const T& item : value.Get<Array>()) {
      text += text.back() == '[' ? "" : ", ";
      Custom::PrintOne(text, item);
    }
    text += ']';
  };
  AddCustomType(code, typeid(T), one, array);
}

}  // namespace engine
