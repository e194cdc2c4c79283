#pragma once

// The macros that give a class's members their names. They only declare; code grows only where names are asked for.
// They stand last in the class.

namespace engine {
struct ReflectAccess;
}

// Lists the members that templates, JSON and clones know. The member's name is the key.
#define FIELDS(...)                                   \
  friend struct ::engine::ReflectAccess;              \
  template <class Visitor>                            \
  void EachField(Visitor& visitor) {                  \
    visitor(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__); \
  }

// The same for a record that extends another one; the fields of the base come first.
#define FIELDS_WITH(Base, ...)                        \
  friend struct ::engine::ReflectAccess;              \
  template <class Visitor>                            \
  void EachField(Visitor& visitor) {                  \
    Base::EachField(visitor);                         \
    visitor(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__); \
  }

// Inside FIELDS, METHODS and NAMED_ENUM: a member whose key differs from its name in the code.
#define FIELD_AS(member, text) member
