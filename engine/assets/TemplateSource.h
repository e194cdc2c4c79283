#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

namespace engine {

// One file while it is read into a tree. Its paths and the names of its fields and methods are understood from here.
struct TemplateSource {
  std::string File;
  std::string Path;  // among the assets; parts are looked for from its folder on
  const Object* Root = nullptr;
  const std::vector<std::unique_ptr<Object>>* SceneRoots = nullptr;
  std::set<const Component*> Named;  // the components that this file speaks of

  // Logs a fault. That of a style shows wherever the style is used, and is told once.
  void Tell(const std::string& style, const std::string& place, const std::string& fault) const;

  // By a path from an object. With "/" in front it starts at the file's root, or among the roots of the scene.
  Object* Follow(const Object* from, std::string_view path) const;
  // The same; else its first name is searched below that object, then in the whole file.
  Object* Search(const Object* from, std::string_view path) const;

  // Takes "Class:" or "@Path:" off the front of a member's name, and answers the nearest component on or above the
  // object that has the member. Those that this file speaks of come before those inside of its parts. Throws when
  // there is none.
  using HasMember = std::function<bool(const Component&, std::string_view member)>;
  Component& OwnerOf(std::string_view& member, const Object& from, const HasMember& has) const;

  // The first name of the path is the nearest of that name, at any depth. Throws when two are equally near.
  static Object* SearchBelow(const Object& top, std::string_view path);
};

}  // namespace engine
