#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/assets/Asset.h"

namespace engine {

// One file below the asset root.
struct AssetFile {
  std::string Path;       // as in the index: below the root, without extension
  std::string Extension;  // ".png"
  std::string FullPath;   // for error lines
  std::string Bytes;
};

// A running load; awaitable. Ends in a later frame, on the main thread. Dropping it is harmless.
class AssetRequestBase : public Wait {
 public:
  bool Done() const { return _done; }
  bool KeepWaiting() override { return !_done; }
  Event<> OnDone;

 protected:
  friend class Assets;
  bool _done = false;
  Ref<Managed> _asset;
};
template <class T>
class AssetRequest : public AssetRequestBase {
 public:
  // None while it runs, and when there is no such asset.
  Ref<T> Asset() const { return Ref<T>(dynamic_cast<T*>(_asset.Get())); }
};

class Assets {
 public:
  // Without extension, letter case ignored. None when missing or of another kind, without a log line. The same live
  // asset on every call. Object gives a template; a component class gives that component of a template's root.
  template <class T>
  static Ref<T> Load(std::string_view path) {
    return Ref<T>(dynamic_cast<T*>(Find(path, typeid(T), Pick<T>())));
  }
  template <class T>
  static std::shared_ptr<AssetRequest<T>> LoadAsync(std::string_view path) {
    auto request = std::make_shared<AssetRequest<T>>();
    Start(request, path, typeid(T), Pick<T>());
    return request;
  }
  // All of one kind directly below a folder, in the order of their names; empty when missing.
  template <class T>
  static std::vector<Ref<T>> LoadAll(std::string_view folder) {
    std::vector<Ref<T>> result;
    for (const std::string& path : PathsIn(folder)) {
      if (const Ref<T> asset = Load<T>(path)) {
        result.push_back(asset);
      }
    }
    return result;
  }
  static bool Has(std::string_view path);
  // Every reference reads as none, the next load reads the file again.
  static void Unload(const Ref<Managed>& asset);
  // A copy of a data asset: own fields, shared references.
  static Ref<DataAsset> CloneData(const Ref<DataAsset>& asset);

  // Folders that are searched in this order; their files are listed here, once. Without a call: "content".
  static void SetRoots(std::vector<std::string> folders);
  static std::vector<std::string> PathsIn(std::string_view folder);

  // ---- for the modules that know the kinds
  // The loader throws on a broken file; that is logged with file and place, and the asset counts as missing.
  using Loader = std::function<std::unique_ptr<Managed>(const AssetFile&)>;
  static void AddLoader(std::type_index kind, std::string extension, Loader loader);
  // The file behind a path, for loaders that need a second one; none when missing.
  static std::unique_ptr<AssetFile> Read(std::string_view path, std::string_view extension);
  // For a registered reference to a class that only its type information names.
  static Ref<Managed> LoadFor(std::string_view path, const std::type_info& target);

 private:
  // Finds the wanted component on a template's root.
  using Picker = Managed* (*)(Object&);
  template <class T>
  static Picker Pick() {
    if constexpr (std::is_base_of_v<Asset, T> || std::is_same_v<T, Object>) {
      return nullptr;
    } else {
      return [](Object& root) -> Managed* { return dynamic_cast<Managed*>(root.Get<T>().Get()); };
    }
  }
  static Managed* LoadFile(const std::string& path, const std::string& extension, const std::string& fullPath,
                           std::type_index kind, const Loader& load);
  static Managed* Find(std::string_view path, std::type_index kind, Picker pick);
  friend class Asset;
  // Takes an ended one from those that are kept; its memory lasts until the frame is over.
  static void Release(Managed& asset);
  static void Start(std::shared_ptr<AssetRequestBase> request, std::string_view path, std::type_index kind,
                    Picker pick);
};

// In the .cpp of a module: static AssetLoader<Texture> png(".png", ReadPng);
template <class T>
struct AssetLoader {
  AssetLoader(std::string extension, Assets::Loader loader) {
    Assets::AddLoader(typeid(T), std::move(extension), std::move(loader));
  }
};

}  // namespace engine
