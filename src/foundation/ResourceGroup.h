#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/OrderedMap.h"

// The templates of one kind of pooled objects, loaded from one folder and kept by their names.
class ResourceGroup {
 public:
  // Idle copies hang below the root.
  ResourceGroup(std::string groupWorkFolder, const engine::Ref<engine::Object>& root);

  // All files of the load are done; also when there was nothing to load.
  engine::Event<> OnLoadAll;
  engine::Event<const engine::Ref<engine::Object>&> OnLoad;
  // Percent.
  engine::Event<float> OnProgress;

  const engine::Ref<engine::Object>& RootObject() const { return _rootObject; }
  // Adds what the folder's file "_pool_wrapper" lists, a path in each line.
  void PrepareFiles2Load();
  // False when it is listed already.
  bool AddFile(std::string path);
  // Loads all listed files side by side. Who asks during a load shares it.
  void InitializeContent();

  // Loads it from the group's folder when it isn't there yet; none, with an error line, when that fails.
  engine::Ref<engine::Object> operator[](std::string_view name);

  void Clear();
  std::string ToText() const;

 private:
  engine::Routine LoadFile(std::string path, int total);

  std::string _groupWorkFolder;
  engine::Ref<engine::Object> _rootObject;
  engine::OrderedMap<std::string, engine::Ref<engine::Object>> _groupContent;
  std::vector<std::string> _files;
  int _counter = 0;  // files finished in this load
  bool _isLoading = false;
};
