/*
 * Loads the templates of one folder and keeps them by name until Clear. InitializeContent reads
 * the folder's file list and starts one routine per path; the routines share _counter, and the one
 * that brings it to the total reports the end. The index operator serves single requests and loads
 * a missing template at once.
 */
#include "foundation/ResourceGroup.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/PoolWrapper.h"

using ObjectRef = engine::Ref<engine::Object>;

ResourceGroup::ResourceGroup(std::string groupWorkFolder, const ObjectRef& root)
    : _groupWorkFolder(std::move(groupWorkFolder)), _rootObject(root) {}

void ResourceGroup::PrepareFiles2Load() {
  if (_groupWorkFolder.empty()) {
    return;
  }
  const std::string path = _groupWorkFolder + "/_pool_wrapper";
  const engine::Ref<engine::TextAsset> list = engine::Assets::Load<engine::TextAsset>(path);
  if (!list) {
    engine::Log::Error(Format("[ResourceGroup] InitializeContent group: {0} not found", path));
    return;
  }
  for (const std::string& line : engine::Split(list->Text(), "\n")) {
    // Trim only decides whether the line is blank. The stored path loses nothing but the carriage
    // return of Windows line ends.
    if (!engine::Trim(line).empty()) {
      AddFile(engine::TrimEnd(line, "\r"));
    }
  }
}
bool ResourceGroup::AddFile(std::string path) {
  if (std::find(_files.begin(), _files.end(), path) != _files.end()) {
    return false;
  }
  _files.push_back(std::move(path));
  return true;
}

void ResourceGroup::InitializeContent() {
  // The running load will report its end for this call too.
  if (_isLoading) {
    return;
  }
  // Failed files count too, so any finished load leaves at least 1 here.
  if (_counter >= 1) {
    engine::Log::Info(
        Format("[ResourceGroup] Already initialize {0} Count: {1}", _groupWorkFolder, _groupContent.size()));
    OnLoadAll();
    return;
  }
  PrepareFiles2Load();
  _counter = 0;
  if (_files.empty()) {
    // The first loading and the way into a battle wait for it.
    OnLoadAll();
    return;
  }
  _isLoading = true;
  // Fixed now, so paths added later don't shift the end.
  const int total = static_cast<int>(_files.size());
  // Walks a copy, which stays valid if AddFile or Clear is called meanwhile.
  for (const std::string& path : std::vector(_files)) {
    PoolWrapper::Instance().StartRoutine(LoadFile(path, total));
  }
}

// The path is taken by value, since the routine can outlive the list it comes from.
engine::Routine ResourceGroup::LoadFile(std::string path, int total) {
  const auto request = engine::Assets::LoadAsync<engine::Object>(path);
  co_await request;
  // Counted even without an asset, or one bad path would keep the loading from ending.
  ++_counter;
  const ObjectRef resource = request->Asset();
  if (!resource) {
    ExceptionAnalytic::Instance().AddException("JXM-1099 [ResourceGroup] Cannot load {0} asset is null", path);
  } else {
    if (_groupContent.contains(resource->Name())) {
      engine::Log::Error(Format("[ResourceGroup] Already Exist {0}", resource->Name()));
    } else {
      _groupContent[resource->Name()] = resource;
    }
    OnLoad(resource);
  }
  // With 4 files, the third one done gives 100 / 4 * 3 = 75.
  OnProgress(100.0f / static_cast<float>(total) * static_cast<float>(_counter));
  if (_counter >= total) {
    _isLoading = false;
    OnLoadAll();
  }
}

ObjectRef ResourceGroup::operator[](std::string_view name) {
  if (const auto known = _groupContent.find(std::string(name)); known != _groupContent.end()) {
    return known->second;
  }
  // Groups without a folder are asked for whole paths.
  const bool isJoined = _groupWorkFolder.empty() || _groupWorkFolder.ends_with("/");
  // "MapItems" and "Box" give "MapItems/Box"; without a folder the name is the path.
  const std::string path = _groupWorkFolder + (isJoined ? "" : "/") + std::string(name);
  const ObjectRef resource = engine::Assets::Load<engine::Object>(path);
  if (!resource) {
    engine::Log::Error("cant load resource - " + path);
    return {};
  }
  // Filed under the asset's own name. If another asset holds that name, it stays, but the caller
  // still gets the one just loaded.
  ObjectRef& kept = _groupContent[resource->Name()];
  if (!kept) {
    kept = resource;
  } else if (kept != resource) {
    engine::Log::Error(Format("Already contains name: {0} result: {1} ", resource->Name(), resource));
  }
  return resource;
}

void ResourceGroup::Clear() {
  _files.clear();
  _groupContent.clear();
  _isLoading = false;
  // Lets InitializeContent load anew.
  _counter = 0;
}
std::string ResourceGroup::ToText() const {
  std::string text =
      Format("[ResourceGroup] _groupWorkFolder:{0} counter:{1}Files:{2}\n", _groupWorkFolder, _counter, _files.size());
  for (const std::string& path : _files) {
    text += path + "\n";
  }
  return text;
}
