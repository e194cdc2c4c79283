#pragma once

#include <functional>
#include <stdexcept>
#include <string>

#include "server/Json.h"

namespace server {

// The file in which a world outlives its server. Only one server at a time has it. It begins with the whole world; each
// line after that tells what has changed since, in the same form.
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

  // Hands over the whole and then each change, unless there is no file yet. When it is damaged, or take throws, the
  // error says what to do.
  void Read(const std::function<void(const Json&)>& take) const;
  // Adds a change; null for none. A file that has grown long, or isn't as it was left, is written anew in one piece.
  // Whenever the machine stops, all that was written before is there. A failure is told once, and so is its end.
  bool Write(const Json& change, const std::function<Json()>& whole);
  // In one piece.
  bool WriteWhole(const Json& whole);
  bool HasChanges() const { return _length != _wholeLength; }

 private:
  bool Append(const Json& change);
  bool Replace(const Json& whole);
  bool Report(bool isWritten);

  const std::string _path;
  int _lock = -1;
  std::uintmax_t _length = 0;  // as it was left; 0 when that isn't known
  std::uintmax_t _wholeLength = 0;
  bool _isFailing = false;
};

}  // namespace server
