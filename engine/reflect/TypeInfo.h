#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/Life.h"
#include "engine/core/OrderedMap.h"
#include "engine/reflect/Enum.h"
#include "engine/reflect/Fields.h"

namespace engine {

class CallList;
class Managed;
struct TypeInfo;

// One registered member of a class.
struct FieldInfo {
  std::string Name;
  std::size_t Offset;
  const TypeInfo* Type;
  void* Of(void* instance) const { return static_cast<char*>(instance) + Offset; }
  const void* Of(const void* instance) const { return static_cast<const char*>(instance) + Offset; }
};

// What the readers, writers and cloners know of a member's type. One walk over these serves templates, JSON and clones,
// so a new record costs no code of its own.
struct TypeInfo {
  enum class Kind { Bool, Integer, Float, Text, Enum, Record, List, Map, Optional, Reference, CallList };

  Kind Is;
  std::size_t Size;
  const std::type_info* Type;
  void (*Assign)(void* to, const void* from);

  // Integer and Enum; Float also takes and gives doubles.
  bool Signed = false;
  std::int64_t (*GetInteger)(const void*) = nullptr;
  void (*SetInteger)(void*, std::int64_t) = nullptr;
  const EnumInfo* (*Names)() = nullptr;  // none for a plain enumeration

  // List, Map and Optional: the type inside; Map: that of its keys.
  const TypeInfo* (*Element)() = nullptr;
  const TypeInfo* (*Key)() = nullptr;
  std::size_t (*Count)(const void*) = nullptr;
  void* (*At)(void*, std::size_t) = nullptr;  // List: the n-th. Map: the n-th value. Optional: its content
  const void* (*KeyAt)(const void*, std::size_t) = nullptr;
  void* (*Append)(void*) = nullptr;                   // List: a new last one, none when it is full. Optional: makes it
  void* (*Insert)(void*, const void* key) = nullptr;  // Map: the value of the key
  void (*Clear)(void*) = nullptr;

  // Record
  const std::vector<FieldInfo>& (*Fields)(const void*) = nullptr;

  // Reference. Set answers false when the target is of another class.
  Managed* (*GetTarget)(const void*) = nullptr;
  bool (*SetTarget)(void*, Managed*) = nullptr;
  // Whether this class, given an object's component or the object itself, is what the reference holds.
  const std::type_info* Target = nullptr;
};

template <class T>
const TypeInfo& TypeOf();

// Splits the text of a macro's argument list into the members' names; FIELD_AS gives its text.
std::vector<std::string> SplitNames(std::string_view members);

struct ReflectAccess {
  template <class T>
  static constexpr bool HasFields = requires(T& t, int& v) { t.EachField(v); };

  // Walks over the members of one instance and notes their places.
  struct Collector {
    const char* Instance;
    std::vector<FieldInfo>& Fields;

    template <class... Members>
    void operator()(const char* names, Members&... members) {
      const std::vector<std::string> split = SplitNames(names);
      std::size_t i = 0;
      ((Fields.push_back(FieldInfo{split.at(i),
                                   static_cast<std::size_t>(reinterpret_cast<const char*>(&members) - Instance),
                                   &TypeOf<Members>()}),
        ++i),
       ...);
    }
  };

  template <class T>
  static void Collect(T& instance, Collector& collector) {
    // A component's base is known by its COMPONENT line; without a field list of its own it has the one of its base.
    if constexpr (requires { typename T::Super; }) {
      Collect(static_cast<typename T::Super&>(instance), collector);
      if constexpr (HasOwnFields<T>) {
        instance.EachField(collector);
      }
    } else if constexpr (requires { instance.EachField(collector); }) {
      instance.EachField(collector);
    }
  }

  template <class T>
  static constexpr bool HasOwnFields =
      std::is_same_v<decltype(&T::template EachField<Collector>), void (T::*)(Collector&)>;

  template <class T>
  static const std::vector<FieldInfo>& Fields(const void* instance) {
    static const std::vector<FieldInfo> fields = [instance] {
      std::vector<FieldInfo> result;
      Collector collector{static_cast<const char*>(instance), result};
      Collect(*static_cast<T*>(const_cast<void*>(instance)), collector);
      return result;
    }();
    return fields;
  }

  template <class T>
  static T* New() {
    return new T();
  }
  template <class T>
  static constexpr bool Creatable = requires { new T(); };
};

namespace detail {

template <class T>
TypeInfo Plain(TypeInfo::Kind kind) {
  TypeInfo info{kind, sizeof(T), &typeid(T),
                [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }};
  return info;
}

template <class T>
struct Describe {
  static TypeInfo Make() {
    if constexpr (std::is_same_v<T, bool>) {
      return Plain<T>(TypeInfo::Kind::Bool);
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
      TypeInfo info = Plain<T>(std::is_enum_v<T> ? TypeInfo::Kind::Enum : TypeInfo::Kind::Integer);
      info.GetInteger = [](const void* p) { return static_cast<std::int64_t>(*static_cast<const T*>(p)); };
      info.SetInteger = [](void* p, std::int64_t value) { *static_cast<T*>(p) = static_cast<T>(value); };
      if constexpr (NamedEnum<T>) {
        info.Names = [] { return &DescribeEnum(T{}); };
      }
      if constexpr (std::is_enum_v<T>) {
        info.Signed = std::is_signed_v<std::underlying_type_t<T>>;
      } else {
        info.Signed = std::is_signed_v<T>;
      }
      return info;
    } else if constexpr (std::is_floating_point_v<T>) {
      return Plain<T>(TypeInfo::Kind::Float);
    } else if constexpr (std::is_same_v<T, std::string>) {
      return Plain<T>(TypeInfo::Kind::Text);
    } else if constexpr (std::is_same_v<T, CallList>) {
      return Plain<T>(TypeInfo::Kind::CallList);
    } else {
      static_assert(std::is_class_v<T>, "No reader knows this type");
      static_assert(ReflectAccess::HasFields<T>, "Each record has a FIELDS line");
      TypeInfo info = Plain<T>(TypeInfo::Kind::Record);
      info.Fields = &ReflectAccess::Fields<T>;
      return info;
    }
  }
};

template <class List>
TypeInfo DescribeList() {
  using T = typename List::value_type;
  TypeInfo info = Plain<List>(TypeInfo::Kind::List);
  info.Element = [] { return &TypeOf<T>(); };
  info.Count = [](const void* p) { return static_cast<const List*>(p)->size(); };
  info.At = [](void* p, std::size_t i) -> void* {
    return &*std::next(static_cast<List*>(p)->begin(), static_cast<std::ptrdiff_t>(i));
  };
  info.Append = [](void* p) -> void* { return &static_cast<List*>(p)->emplace_back(); };
  info.Clear = [](void* p) { static_cast<List*>(p)->clear(); };
  return info;
}
template <class T>
struct Describe<std::vector<T>> {
  static_assert(!std::is_same_v<T, bool>, "Its elements have no address; use a list of enumeration members or numbers");
  static TypeInfo Make() { return DescribeList<std::vector<T>>(); }
};
template <class T>
struct Describe<std::list<T>> {
  static TypeInfo Make() { return DescribeList<std::list<T>>(); }
};

// An array is a list whose places all exist: Append gives none, readers go by At.
template <class T, std::size_t N>
struct Describe<std::array<T, N>> {
  using Array = std::array<T, N>;
  static TypeInfo Make() {
    TypeInfo info = Plain<Array>(TypeInfo::Kind::List);
    info.Element = [] { return &TypeOf<T>(); };
    info.Count = [](const void*) { return N; };
    info.At = [](void* p, std::size_t i) -> void* { return &static_cast<Array*>(p)->at(i); };
    info.Append = [](void*) -> void* { return nullptr; };
    info.Clear = [](void* p) { *static_cast<Array*>(p) = Array(); };
    return info;
  }
};

template <class K, class V>
struct Describe<OrderedMap<K, V>> {
  using Map = OrderedMap<K, V>;
  static TypeInfo Make() {
    TypeInfo info = Plain<Map>(TypeInfo::Kind::Map);
    info.Element = [] { return &TypeOf<V>(); };
    info.Key = [] { return &TypeOf<K>(); };
    info.Count = [](const void* p) { return static_cast<const Map*>(p)->size(); };
    info.At = [](void* p, std::size_t i) -> void* {
      return &(static_cast<Map*>(p)->begin() + static_cast<std::ptrdiff_t>(i))->second;
    };
    info.KeyAt = [](const void* p, std::size_t i) -> const void* {
      return &(static_cast<const Map*>(p)->begin() + static_cast<std::ptrdiff_t>(i))->first;
    };
    info.Insert = [](void* p, const void* key) -> void* {
      return &(*static_cast<Map*>(p))[*static_cast<const K*>(key)];
    };
    info.Clear = [](void* p) { static_cast<Map*>(p)->clear(); };
    return info;
  }
};

// What can be absent: a text, list or record that may be missing, or a record that several hold.
template <class Holder, class T>
TypeInfo DescribeOptional() {
  TypeInfo info = Plain<Holder>(TypeInfo::Kind::Optional);
  info.Element = [] { return &TypeOf<T>(); };
  info.Count = [](const void* p) -> std::size_t { return *static_cast<const Holder*>(p) ? 1 : 0; };
  info.At = [](void* p, std::size_t) -> void* { return &**static_cast<Holder*>(p); };
  info.Clear = [](void* p) { static_cast<Holder*>(p)->reset(); };
  return info;
}
template <class T>
struct Describe<std::optional<T>> {
  static TypeInfo Make() {
    TypeInfo info = DescribeOptional<std::optional<T>, T>();
    info.Append = [](void* p) -> void* { return &static_cast<std::optional<T>*>(p)->emplace(T{}); };
    return info;
  }
};
template <class T>
struct Describe<std::shared_ptr<T>> {
  static TypeInfo Make() {
    TypeInfo info = DescribeOptional<std::shared_ptr<T>, T>();
    info.Append = [](void* p) -> void* { return (*static_cast<std::shared_ptr<T>*>(p) = std::make_shared<T>()).get(); };
    return info;
  }
};

// Declared here and defined with Managed, which this header needn't know.
Managed* ToManaged(EventTarget* target);

template <class T>
struct Describe<Ref<T>> {
  static TypeInfo Make() {
    TypeInfo info = Plain<Ref<T>>(TypeInfo::Kind::Reference);
    info.Target = &typeid(T);
    info.GetTarget = [](const void* p) -> Managed* {
      T* target = static_cast<const Ref<T>*>(p)->Get();
      if (target == nullptr) {
        return nullptr;
      }
      if constexpr (std::is_convertible_v<T*, EventTarget*>) {
        return ToManaged(target);
      } else {
        return ToManaged(dynamic_cast<EventTarget*>(target));
      }
    };
    info.SetTarget = [](void* p, Managed* target) { return SetReference(*static_cast<Ref<T>*>(p), target); };
    return info;
  }

 private:
  static bool SetReference(Ref<T>& ref, Managed* target);
};

}  // namespace detail

template <class T>
const TypeInfo& TypeOf() {
  static const TypeInfo info = detail::Describe<T>::Make();
  return info;
}

}  // namespace engine
