/*
 * Finds the object or component that a text in a template means. Follow walks a path step by step,
 * and Search falls back on a wider and wider hunt for its first name. OwnerOf uses Search for a
 * "@Path:" in front and then climbs through the parents to the nearest component with the member.
 * The answers depend on Root or SceneRoots and on Named, which grows while the file is read.
 */
#include "engine/assets/TemplateSource.h"

#include "engine/core/Error.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

using Objects = std::vector<std::unique_ptr<Object>>;

// Goes down level by level, so the shallowest match wins. For "Row/Icon" the name is "Row" and the
// rest "Icon"; a Row without that Icon doesn't count, and the search goes on below it.
Object* SearchAmong(const Objects& tops, std::string_view path) {
  const std::string_view name = path.substr(0, path.find('/'));
  const std::string_view rest = path.substr(std::min(path.size(), name.size() + 1));
  for (std::vector<const Objects*> level{&tops}; !level.empty();) {
    std::vector<const Objects*> next;
    Object* found = nullptr;
    for (const Objects* siblings : level) {
      for (const std::unique_ptr<Object>& object : *siblings) {
        next.push_back(&object->Children());
        Object* end = object->Name() != name ? nullptr : rest.empty() ? object.get() : object->Child(rest).Get();
        if (end != nullptr && found != nullptr) {
          throw InvalidOperation("both " + found->ScenePath() + " and " + end->ScenePath() + " are meant");
        }
        found = end != nullptr ? end : found;
      }
    }
    if (found != nullptr) {
      return found;
    }
    level = std::move(next);
  }
  return nullptr;
}

Component* Nearest(const Object& from, const std::function<bool(const Component&)>& fits) {
  for (const Object* object = &from; object != nullptr; object = object->Parent().Get()) {
    for (const std::unique_ptr<Component>& component : object->Components()) {
      if (fits(*component)) {
        return component.get();
      }
    }
  }
  return nullptr;
}

}  // namespace

void TemplateSource::Tell(const std::string& style, const std::string& place, const std::string& fault) const {
  // The set lasts as long as the program and leaves out file and place, so a style's fault is
  // logged for its first user only.
  static std::set<std::string> known;
  if (style.empty()) {
    Log::Error(File + ": " + place + fault);
  } else if (known.insert(style + ": " + fault).second) {
    Log::Error(File + ", style " + style + ": " + place + fault);
  }
}

Object* TemplateSource::Follow(const Object* from, std::string_view path) const {
  if (path.starts_with('/')) {
    from = Root;
  }
  // In a scene, none stands for the place above its roots.
  bool above = from == nullptr;
  while (!path.empty()) {
    const std::string_view name = path.substr(0, path.find('/'));
    path.remove_prefix(std::min(path.size(), name.size() + 1));
    // An empty name is skipped, which takes care of the leading slash and of "a//b". An empty path
    // gives the start itself.
    if (name.empty() || name == ".") {
      continue;
    }
    if (above && SceneRoots != nullptr) {
      const auto root = std::ranges::find(*SceneRoots, name, &Object::Name);
      from = root == SceneRoots->end() ? nullptr : root->get();
      above = false;
    } else if (above) {
      return nullptr;
    } else if (name == "..") {
      from = from->Parent().Get();
      // In a scene, a step up from a root leads above all roots: "../Hud" goes from one root to
      // the root Hud. Without scene roots it ends in none.
      above = from == nullptr && SceneRoots != nullptr;
    } else {
      from = from->Child(name).Get();
    }
    if (from == nullptr && !above) {
      return nullptr;
    }
  }
  return const_cast<Object*>(from);
}

Object* TemplateSource::Search(const Object* from, std::string_view path) const {
  Object* found = Follow(from, path);
  if (found == nullptr && from != nullptr) {
    found = SearchBelow(*from, path);
  }
  if (found == nullptr && Root != nullptr) {
    found = SearchBelow(*Root, path);
  }
  return found == nullptr && SceneRoots != nullptr ? SearchAmong(*SceneRoots, path) : found;
}

Object* TemplateSource::SearchBelow(const Object& top, std::string_view path) {
  return SearchAmong(top.Children(), path);
}

Component& TemplateSource::OwnerOf(std::string_view& member, const Object& from, const HasMember& has) const {
  // Kept for the error, as the prefix gets cut off member, for the caller as well.
  const std::string whole(member);
  const Object* start = &from;
  const ClassInfo* wanted = nullptr;
  if (const std::size_t colon = member.find(':'); colon != std::string_view::npos) {
    const std::string_view where = member.substr(0, colon);
    member.remove_prefix(colon + 1);
    if (where.starts_with('@')) {
      start = Search(&from, where.substr(1));
    } else if (wanted = ClassInfo::Find(where); wanted == nullptr) {
      start = nullptr;
    }
    if (start == nullptr) {
      throw KeyMissing("there is no " + std::string(where));
    }
  }
  const auto fits = [&](const Component& c) { return (wanted == nullptr || c.Class().IsA(*wanted)) && has(c, member); };
  // Two rounds up the parents: a component in Named wins even when one outside of it is nearer.
  Component* owner = Nearest(*start, [&](const Component& c) { return Named.contains(&c) && fits(c); });
  owner = owner != nullptr ? owner : Nearest(*start, fits);
  if (owner == nullptr) {
    throw KeyMissing("no component here or above has " + whole);
  }
  return *owner;
}

}  // namespace engine
