#pragma once

#include <functional>
#include <stdexcept>
#include <string>

#include "server/Json.h"

namespace server {

// The file in which a world outlives its server. Only one server at a time has it.
class SaveFile {
 public:
  struct InUse : std::runtime_error {
    using std::runtime_error::runtime_error;
  };

  // The file beside it that its server holds locked. It is emptied for each new one.
  static std::string LockOf(const std::string& path) { return path + ".lock"; }

  // Throws InUse.
  explicit SaveFile(std::string path);
  SaveFile(const SaveFile&) = delete;
  SaveFile& operator=(const SaveFile&) = delete;
  ~SaveFile();

  // Hands over what it holds, unless there is no file yet. When it is damaged, or take throws, the error says what to do.
  void Read(const std::function<void(const Json&)>& take) const;
  // The file is the old one or the new one whenever the machine stops. A failure is told once, and so is its end.
  bool Write(const Json& content);

 private:
  bool Replace(const std::string& text) const;

  const std::string _path;
  int _lock = -1;
  std::string _written;
  bool _isFailing = false;
};

}  // namespace server
