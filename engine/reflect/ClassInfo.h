#pragma once

#include <cstring>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/core/Event.h"
#include "engine/reflect/Argument.h"
#include "engine/reflect/Fields.h"
#include "engine/reflect/ForEach.h"
#include "engine/reflect/TypeInfo.h"

namespace engine {

class Component;
class Managed;

// A method that templates, clip events and calls by name know.
struct MethodInfo {
  std::string Name;
  MethodBytes Method;
  void (*Invoke)(const MethodBytes&, Managed& self, const Argument& argument);
  void Call(Managed& self, const Argument& argument = {}) const { Invoke(Method, self, argument); }
};

// Which of a component's steps its class has at all. The others cost nothing.
enum StepFlags : unsigned { STEP_FRAME = 1, STEP_PHYSICS = 2, STEP_AFTER_FRAME = 4, STEP_DEBUG_GUI = 8 };

// One class of components or data assets: the registry behind templates, look-ups by class and calls by name.
class ClassInfo {
 public:
  // "PromptPopup"
  const std::string& Name() const { return _name; }
  // "GameUI.Popups.PromptPopup"
  const std::string& FullName() const { return _fullName; }
  const ClassInfo* Super() const { return _super; }
  const std::type_info& Type() const { return *_type; }
  unsigned Steps() const { return _steps; }
  bool IsA(const ClassInfo& other) const;

  // A new instance, or none for an abstract class.
  Managed* New() const { return _new == nullptr ? nullptr : _new(); }
  // Bases first. All instances of a class answer alike.
  const std::vector<FieldInfo>& Fields(const Managed& instance) const { return _fields(instance); }
  // The start of the memory that field places count from.
  void* Memory(Managed& instance) const { return _memory(instance); }
  // Also the inherited ones; the most derived first.
  const MethodInfo* FindMethod(std::string_view name) const;
  const std::vector<MethodInfo>& OwnMethods() const { return _methods; }

  // By full or short name; none when unknown. Two classes may share a short name: then only full names find them.
  static const ClassInfo* Find(std::string_view name);
  static const std::vector<const ClassInfo*>& All();

  template <class T>
  static ClassInfo Make(const char* name);

  // For the look-ups by class: where each base that was asked for lies in an instance.
  mutable std::vector<std::ptrdiff_t> Casts;

 private:
  friend struct Registration;

  std::string _name;
  std::string _fullName;
  const ClassInfo* _super = nullptr;
  const std::type_info* _type = nullptr;
  unsigned _steps = 0;
  Managed* (*_new)() = nullptr;
  const std::vector<FieldInfo>& (*_fields)(const Managed&) = nullptr;
  void* (*_memory)(Managed&) = nullptr;
  std::vector<MethodInfo> _methods;
};

struct Registration {
  explicit Registration(const ClassInfo& info);
};

// "GameUI::Popups::PromptPopup" as "GameUI.Popups.PromptPopup"; without the engine's own namespace.
std::string DottedName(const std::type_info& type);

// In a class: its name, its base, and the interfaces that it also implements. Components and data assets alike.
#define COMPONENT(Class_, ...)                        \
 public:                                              \
  using Self = Class_;                                \
  using Super = ::engine::FirstOf<__VA_ARGS__>;       \
  static const ::engine::ClassInfo& StaticClass();    \
  const ::engine::ClassInfo& Class() const override { \
    return StaticClass();                             \
  }                                                   \
                                                      \
 private:                                             \
  friend struct ::engine::ReflectAccess;              \
  friend class ::engine::ClassInfo;

// Lists the methods that templates bind, clips call and CallByName finds: without an argument, or with one.
#define METHODS(...)                                                            \
  template <class Visitor>                                                      \
  static void EachMethod(Visitor& visitor) {                                    \
    visitor(#__VA_ARGS__ __VA_OPT__(, ) FOR_EACH(METHOD_OF_SELF, __VA_ARGS__)); \
  }                                                                             \
  using MethodsOwner = Self;
#define METHOD_OF_SELF(member) &Self::member

// In the .cpp of the class.
#define REGISTER(Class_)                                                                \
  const ::engine::ClassInfo& Class_::StaticClass() {                                    \
    static const ::engine::ClassInfo info = ::engine::ClassInfo::Make<Class_>(#Class_); \
    return info;                                                                        \
  }                                                                                     \
  REGISTER_AT_START(Class_, __COUNTER__)
#define REGISTER_AT_START(Class_, n) REGISTER_AT_START_(Class_, n)
#define REGISTER_AT_START_(Class_, n) \
  [[maybe_unused]] static const ::engine::Registration registration##n{Class_::StaticClass()};

template <class First, class... Rest>
struct FirstOfList {
  using Type = First;
};
template <class... List>
using FirstOf = typename FirstOfList<List...>::Type;

namespace detail {

struct MethodCollector {
  std::vector<MethodInfo>& Methods;

  template <class... M>
  void operator()(const char* names, M... methods) {
    const std::vector<std::string> split = SplitNames(names);
    std::size_t i = 0;
    ((Methods.push_back(Describe(split.at(i), methods)), ++i), ...);
  }

  template <class C, class R, class... P>
  static MethodInfo Describe(std::string name, R (C::*method)(P...)) {
    static_assert(sizeof...(P) <= 1, "A method called by name takes one argument at most");
    return {std::move(name), BytesOf(method), [](const MethodBytes& bytes, Managed& self, const Argument& argument) {
              R (C::*call)(P...);
              std::memcpy(&call, &bytes, sizeof call);
              C* object = dynamic_cast<C*>(&self);
              if constexpr (sizeof...(P) == 0) {
                (object->*call)();
              } else {
                (object->*call)(argument.To<std::remove_cvref_t<P>>()...);
              }
            }};
  }
};

// A class declares a callback when the most derived declaration isn't the one of the base.
template <class Method, class Base>
constexpr bool Overrides = !std::is_same_v<Method, void (Base::*)()>;

}  // namespace detail

template <class T>
ClassInfo ClassInfo::Make(const char* name) {
  static_assert(std::is_same_v<typename T::Self, T>, "Each class has a COMPONENT line of its own");
  ClassInfo info;
  info._type = &typeid(T);
  info._name = name;
  info._fullName = DottedName(typeid(T));
  if constexpr (!std::is_same_v<typename T::Super, Managed> && !std::is_same_v<typename T::Super, T>) {
    info._super = &T::Super::StaticClass();
  }
  if constexpr (ReflectAccess::Creatable<T>) {
    info._new = []() -> Managed* { return ReflectAccess::New<T>(); };
  }
  info._fields = [](const Managed& instance) -> const std::vector<FieldInfo>& {
    return ReflectAccess::Fields<T>(static_cast<const T*>(&instance));
  };
  info._memory = [](Managed& instance) -> void* { return static_cast<T*>(&instance); };
  if constexpr (requires { typename T::MethodsOwner; }) {
    if constexpr (std::is_same_v<typename T::MethodsOwner, T>) {
      detail::MethodCollector collector{info._methods};
      T::EachMethod(collector);
    }
  }
  if constexpr (std::is_base_of_v<Component, T>) {
    info._steps = (detail::Overrides<decltype(&T::OnFrame), Component> ? STEP_FRAME : 0u) |
                  (detail::Overrides<decltype(&T::OnPhysicsStep), Component> ? STEP_PHYSICS : 0u) |
                  (detail::Overrides<decltype(&T::OnAfterFrame), Component> ? STEP_AFTER_FRAME : 0u) |
                  (detail::Overrides<decltype(&T::OnDebugGui), Component> ? STEP_DEBUG_GUI : 0u);
  }
  return info;
}

}  // namespace engine
