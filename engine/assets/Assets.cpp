/*
 * Finds asset files by path, has registered loaders build assets from them and owns the results.
 * SetRoots lists the files of the root folders in an index; Find looks a path up there and picks a
 * loader, and LoadFile reads, builds and remembers the asset. Loaded only refers to assets so that
 * they can be shared, while Kept owns them until Release moves them to Ended, which a frame hook
 * empties. Asynchronous requests go through the same Find, from another hook in a later frame. All
 * this state sits in one Store without a lock, so it belongs to one thread.
 */
#include "engine/assets/Assets.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <map>
#include <unordered_map>

#include "engine/assets/Missing.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/json/Json.h"

namespace engine {

namespace {

// The files of one path: a texture and the text beside it differ in their extensions.
struct Entry {
  std::string Path;
  std::vector<std::pair<std::string, std::string>> Files;  // extension, full path
};

struct LoaderEntry {
  std::type_index Kind;
  std::string Extension;
  Assets::Loader Load;
};

struct Request {
  // The frame of the asking; the request has to wait for a later one.
  int Frame;
  std::function<void()> Finish;
};

struct Store {
  std::map<std::string, Entry> Index;  // by the path in lower case
  bool HasRoots = false;
  std::vector<LoaderEntry> Loaders;
  // By full path and kind, so that other roots never give the asset of another file. None = broken.
  std::map<std::pair<std::string, std::type_index>, Ref<Managed>> Loaded;
  // Owners by address, so that Release can find the owner of an asset from a bare reference.
  std::unordered_map<const Managed*, std::unique_ptr<Managed>> Kept;
  std::vector<std::unique_ptr<Managed>> Ended;
  std::vector<Request> Requests;
};
// Made at the first use, because static AssetLoader objects in other source files may register
// before the statics of this one are set up.
Store& Shared() {
  // Never freed: assets are used until the very end of the program.
  static Store& store = *new Store;
  return store;
}

// Without other roots, the folder "content" of the working directory.
const std::map<std::string, Entry>& Index() {
  if (!Shared().HasRoots) {
    Assets::SetRoots({"content"});
  }
  return Shared().Index;
}

std::string LowerCase(std::string_view text) {
  std::string lower(text);
  for (char& c : lower) {
    // Only ASCII letters change, whatever the locale. Bytes of UTF-8 stay as they are, so accented
    // letters must match in case.
    c = c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
  }
  return lower;
}

// Names of models, icons and maps come from servers and other players. Only indexed files are ever opened; this tells
// an attempt from a missing file.
bool IsAllowed(std::string_view path) {
  const bool allowed = !path.starts_with('/') && path.find("..") == std::string_view::npos &&
                       std::none_of(path.begin(), path.end(), [](char c) {
                         return c == '\\' || c == ':' || static_cast<unsigned char>(c) < 0x20 || c == 0x7f;
                       });
  if (!allowed) {
    // Quoted and cut short, since a refused path may hold control characters and be of any length.
    Log::Warning("This is no path of an asset: " + Json::Quote(path.substr(0, 200)));
  }
  return allowed;
}

const Entry* Look(std::string_view path) {
  if (!IsAllowed(path)) {
    return nullptr;
  }
  const auto found = Index().find(LowerCase(path));
  return found == Index().end() ? nullptr : &found->second;
}

// An album beside a folder stands for all files that the folder lacks.
std::optional<Entry> LookInAlbum(std::string_view path) {
  const std::size_t slash = path.find("..") == path.npos ? path.rfind('/') : path.npos;
  const auto folder = slash == path.npos ? Index().end() : Index().find(LowerCase(path.substr(0, slash)));
  if (folder != Index().end()) {
    for (const auto& file : folder->second.Files) {
      if (file.first == ".album") {
        // For "icons/sword" with an indexed "icons.album" this makes up the entry "icons/sword"
        // whose one file is the album. The loader thus learns from the path which part is wanted.
        return Entry{folder->second.Path + std::string(path.substr(slash)), {file}};
      }
    }
  }
  return std::nullopt;
}

std::unique_ptr<AssetFile> ReadFile(const std::string& path, const std::string& extension,
                                    const std::string& fullPath) {
  std::ifstream stream(fullPath, std::ios::binary);
  std::string bytes((std::istreambuf_iterator<char>(stream)), std::istreambuf_iterator<char>());
  // Buffer iterators leave the state of the stream alone, so reaching the end is no failure here
  // and an empty file gives empty bytes. A file that couldn't be opened is caught.
  if (!stream) {
    Log::Error("The file can't be read: " + fullPath);
    return nullptr;
  }
  return std::make_unique<AssetFile>(AssetFile{path, extension, fullPath, std::move(bytes)});
}

std::string LastPart(const std::string& path) {
  return path.substr(path.rfind('/') + 1);
}

const FrameHook freeEnded(Frame::Stage::SceneChange, [] {
  // The list is taken out first: what is released while these are destroyed goes to the new list
  // and waits for the next run. The memory is freed when this local list goes out of scope.
  const std::vector<std::unique_ptr<Managed>> ended = std::exchange(Shared().Ended, {});
  for (const std::unique_ptr<Managed>& asset : ended) {
    DestroyNow(Ref<Managed>(*asset), true);  // those that only waited for the end of the frame
  }
});

const FrameHook finishRequests(Frame::Stage::Queue, [] {
  // A few milliseconds a frame, so that the old scene runs on smoothly; all of them while a test sets the clock.
  const auto until = std::chrono::steady_clock::now() + std::chrono::milliseconds(4);
  std::vector<Request>& requests = Shared().Requests;
  std::size_t done = 0;
  // Requests stand in the order of their frames, so the first one from this frame ends the loop.
  // At least one that is due gets done in each run, even if it takes longer than the time allowed.
  while (done < requests.size() && requests[done].Frame < Time::FrameCount() &&
         (done == 0 || Time::Test::InUse() || std::chrono::steady_clock::now() < until)) {
    // Moved out before the call, because finishing a load may start others, and the growing vector
    // would move its elements away from under the running function.
    const std::function<void()> finish = std::move(requests[done++].Finish);
    Guarded(finish);
  }
  requests.erase(requests.begin(), requests.begin() + static_cast<std::ptrdiff_t>(done));
});

}  // namespace

void Assets::SetRoots(std::vector<std::string> folders) {
  namespace fs = std::filesystem;
  Shared().Index.clear();
  Shared().HasRoots = true;
  // Broken files may have been mended since.
  std::erase_if(Shared().Loaded, [](const auto& entry) { return entry.second.Key() == 0; });
  for (const std::string& folder : folders) {
    std::error_code error;
    for (fs::recursive_directory_iterator file(folder, error), end; !error && file != end; file.increment(error)) {
      if (!file->is_regular_file(error)) {
        continue;
      }
      fs::path path = fs::path(file->path()).lexically_relative(folder);
      const std::string extension = LowerCase(path.extension().string());
      path.replace_extension();
      Entry& entry = Shared().Index[LowerCase(path.generic_string())];
      // The first folder wins for each extension, not for the whole path. If the first root has
      // "icons/sword.png", a second root can still add "icons/sword.txt" to the same entry, but
      // its own "icons/sword.png" is passed over.
      const bool known = std::any_of(entry.Files.begin(), entry.Files.end(),
                                     [&](const auto& other) { return other.first == extension; });
      if (!known) {
        entry.Path = entry.Files.empty() ? path.generic_string() : entry.Path;
        entry.Files.emplace_back(extension, file->path().string());
      }
    }
    // A root that doesn't exist counts as empty. Any other error ends the listing of this folder;
    // what was found before it stays in the index.
    if (error && error != std::errc::no_such_file_or_directory) {
      Log::Error("The assets can't be listed: " + folder + ": " + error.message());
    }
  }
}

std::vector<std::string> Assets::PathsIn(std::string_view folder) {
  std::vector<std::string> paths;
  if (!IsAllowed(folder)) {
    return paths;
  }
  std::string prefix = LowerCase(folder);
  if (!prefix.empty() && prefix.back() != '/') {
    prefix += '/';
  }
  const std::map<std::string, Entry>& index = Index();
  // The map is sorted, so all keys with the prefix stand in one run. For "maps" the prefix is
  // "maps/": "maps/cave" is taken, "maps/cave/door" has a further slash and is left out. An empty
  // folder name gives the top level.
  for (auto entry = index.lower_bound(prefix); entry != index.end() && entry->first.starts_with(prefix); ++entry) {
    if (entry->first.find('/', prefix.size()) == std::string::npos) {
      paths.push_back(entry->second.Path);
    }
  }
  return paths;
}

bool Assets::Has(std::string_view path) {
  return Look(path) != nullptr;
}

std::unique_ptr<AssetFile> Assets::Read(std::string_view path, std::string_view extension) {
  if (const Entry* entry = Look(path)) {
    for (const auto& [known, fullPath] : entry->Files) {
      if (known == extension) {
        return ReadFile(entry->Path, known, fullPath);
      }
    }
  }
  return nullptr;
}

void Assets::AddLoader(std::type_index kind, std::string extension, Loader loader) {
  Shared().Loaders.push_back({kind, std::move(extension), std::move(loader)});
}

Managed* Assets::Find(std::string_view path, std::type_index kind, Picker pick) {
  const Entry* indexed = Look(path);
  // A copy, as an entry for an album exists only here.
  const std::optional<Entry> entry = indexed != nullptr ? *indexed : LookInAlbum(path);
  if (!entry) {
    Missing::Report("asset", path);
    return nullptr;
  }
  const std::vector<LoaderEntry>& loaders = Shared().Loaders;
  if (std::none_of(loaders.begin(), loaders.end(), [&](const LoaderEntry& loader) { return loader.Kind == kind; })) {
    // A component stands on a template, a class without a loader is that of a data asset.
    kind = pick != nullptr ? typeid(Object) : typeid(DataAsset);
  }
  // The order of registration decides when a path has files for several loaders of the kind. A
  // loader that fails isn't followed by the next one.
  for (const LoaderEntry& loader : loaders) {
    const auto file = std::find_if(entry->Files.begin(), entry->Files.end(),
                                   [&](const auto& known) { return known.first == loader.Extension; });
    if (loader.Kind == kind && file != entry->Files.end()) {
      Managed* asset = LoadFile(entry->Path, file->first, file->second, kind, loader.Load);
      return asset != nullptr && pick != nullptr ? pick(static_cast<Object&>(*asset)) : asset;
    }
  }
  return nullptr;
}

Managed* Assets::LoadFile(const std::string& path, const std::string& extension, const std::string& fullPath,
                          std::type_index kind, const Loader& load) {
  // The path is part of the key because many paths can share one album file; by the file alone,
  // "icons/sword" and "icons/shield" would be the same asset. The kind is part of it because one
  // file can be loaded as different kinds.
  const auto key = std::make_pair(fullPath + ':' + LowerCase(path), kind);
  const auto known = Shared().Loaded.find(key);
  // One that was unloaded is read again, one that is broken isn't.
  if (known != Shared().Loaded.end() && (known->second || known->second.Key() == 0)) {
    return known->second.Get();
  }
  Shared().Loaded[key] = nullptr;  // also ends a circle of files that need each other
  const std::unique_ptr<AssetFile> file = ReadFile(path, extension, fullPath);
  if (file == nullptr) {
    return nullptr;
  }
  std::unique_ptr<Managed> made;
  try {
    made = load(*file);
  } catch (const std::exception& error) {
    Log::Error(fullPath + ": " + error.what());
  }
  // The empty reference stays in Loaded, so later loads give none without reading the file again,
  // until SetRoots drops such entries.
  if (made == nullptr) {
    return nullptr;
  }
  if (auto* asset = dynamic_cast<Asset*>(made.get())) {
    asset->_name = LastPart(path);
    asset->_path = path;
  } else if (auto* object = dynamic_cast<Object*>(made.get())) {
    object->SetName(LastPart(path));
  }
  Managed& asset = KeepMade(std::move(made));
  Shared().Loaded[key] = Ref<Managed>(asset);
  return &asset;
}

Ref<Managed> Assets::LoadFor(std::string_view path, const std::type_info& target) {
  Managed* asset = Find(path, target, nullptr);
  // Without a picker a component class is looked for as a data asset first, then as a template. In
  // the second case the result is the template's object, not the component.
  return Ref<Managed>(asset != nullptr ? asset : Find(path, typeid(Object), nullptr));
}

void Assets::Unload(const Ref<Managed>& asset) {
  if (Managed* live = asset.Get()) {
    // A component stands for its template.
    const auto* component = dynamic_cast<Component*>(live);
    Managed& whole = component == nullptr ? *live : *component->Owner().Root();
    DestroyNow(Ref<Managed>(whole), true);
    // Asset::End releases too, and then this call finds nothing to do. The reference is still good
    // here, as Kept or Ended holds the memory.
    Release(whole);
  }
}

void Assets::Release(Managed& asset) {
  if (const auto kept = Shared().Kept.find(&asset); kept != Shared().Kept.end()) {
    // Ownership moves on instead of ending, so pointers in use further up the call stack stay
    // valid until freeEnded runs.
    Shared().Ended.push_back(std::move(kept->second));
    Shared().Kept.erase(kept);
  }
}

Ref<DataAsset> Assets::CloneData(const Ref<DataAsset>& asset) {
  std::unique_ptr<Managed> copy(asset->Class().New());
  // The copy gets a name but no path and isn't entered in Loaded, so IsAsset is false for it and
  // each call makes another one.
  ObjectFactory::CopyFields(*copy, *asset);
  static_cast<DataAsset&>(*copy).SetName(asset->Name());
  return Ref<DataAsset>(static_cast<DataAsset*>(&KeepMade(std::move(copy))));
}

Managed& KeepMade(std::unique_ptr<Managed> asset) {
  Managed& kept = *asset;
  Shared().Kept.emplace(&kept, std::move(asset));
  return kept;
}

void Assets::Start(std::shared_ptr<AssetRequestBase> request, std::string_view path, std::type_index kind,
                   Picker pick) {
  // The path is copied because the caller's text may be gone by the next frame, and the shared
  // pointer keeps the request alive if the caller drops it. Done is set before the event, so that
  // listeners find the request finished.
  Shared().Requests.push_back({Time::FrameCount(), [request, path = std::string(path), kind, pick] {
                                 request->_asset = Ref<Managed>(Find(path, kind, pick));
                                 request->_done = true;
                                 request->OnDone();
                               }});
}

}  // namespace engine
