/*
 * Keeps JSON on disk as one whole document, followed by changes of one line each. The constructor
 * takes the lock, Read replays the pieces in order, and Write tries Append before it falls back on
 * Replace. The two lengths steer this: they start at 0 and a failed write sets _length back to 0,
 * and at 0 Append refuses, so the first change after opening or after a failure leads to a whole
 * new file.
 */
#include "server/SaveFile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <fstream>

#include "server/World.h"

namespace server {
namespace {

constexpr mode_t OWNER_ONLY = S_IRUSR | S_IWUSR;

// Opens a file or a folder, writes the text, and waits until it is on the disk. errno tells why it couldn't.
bool Store(const std::string& path, int flags, std::string_view text) {
  const int file = open(path.c_str(), flags | O_CLOEXEC, OWNER_ONLY);
  if (file < 0) {
    return false;
  }
  // A write may take fewer bytes than it was given, so the rest is tried again. After an error
  // some text is left, which counts as a failure below.
  for (ssize_t count = 0; !text.empty() && (count = write(file, text.data(), text.size())) > 0;) {
    text.remove_prefix(count);
  }
  // Some file systems can't be asked to wait, many of them not for a folder.
  const bool isStored = text.empty() && (fsync(file) == 0 || errno == EINVAL || errno == ENOTSUP);
  // Closing may overwrite errno, which Report still needs for its message.
  const int reason = errno;
  close(file);
  errno = reason;
  return isStored;
}

}  // namespace

SaveFile::SaveFile(std::string path) : _path(std::move(path)) {
  std::error_code unmade;  // opening the lock tells it
  std::filesystem::create_directories(std::filesystem::absolute(_path).parent_path(), unmade);
  // The lock has a file of its own because Replace puts a new file in the place of _path, and a
  // lock on the old one wouldn't cover it.
  _lock = open(LockOf(_path).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, OWNER_ONLY);
  if (_lock < 0) {
    throw std::runtime_error("nothing can be written beside " + _path + ": " + std::strerror(errno));
  }
  if (flock(_lock, LOCK_EX | LOCK_NB) != 0) {
    close(_lock);
    throw InUse("another server keeps its players in " + _path);
  }
  std::filesystem::resize_file(LockOf(_path), 0);
}

SaveFile::~SaveFile() {
  close(_lock);
}

void SaveFile::Read(const std::function<void(const Json&)>& take) const {
  if (!std::filesystem::exists(_path)) {
    return;
  }
  const std::string wayOut = ". Mend it, put a copy in its place, or remove it to begin anew.";
  std::stringstream pieces;
  pieces << std::ifstream(_path).rdbuf();
  const std::string text = pieces.str();
  if (text.empty()) {
    throw std::runtime_error(_path + (std::filesystem::is_directory(_path) ? " is a folder" : " can't be read") +
                             wayOut);
  }
  std::size_t begin = 0;
  try {
    for (Json piece; begin < text.size(); begin = text.find_first_not_of(" \r\n", pieces.tellg())) {
      pieces >> piece;
      take(piece);
    }
  } catch (const Json::parse_error& error) {
    // The machine stopped before the last change was whole, and so it was never confirmed.
    if (begin > 0 && text.find('\n', begin) == text.npos) {
      return;
    }
    // The error counts bytes from 1 and from the start of its piece, hence begin and the -1.
    const auto line = std::ranges::count(std::string_view(text).substr(0, begin + error.byte - 1), '\n') + 1;
    throw std::runtime_error(_path + " is damaged in line " + std::to_string(line) + wayOut);
  } catch (const Json::exception&) {
    throw std::runtime_error(_path + " holds something else than players" + wayOut);
  }
}

bool SaveFile::Write(const Json& change, const std::function<Json()>& whole) {
  // With no change and no earlier failure the disk isn't touched. After a failure even a null
  // change leads to a whole write, since the file may lack something.
  return Report((!_isFailing && (change.is_null() || Append(change))) || Replace(whole()));
}

bool SaveFile::WriteWhole(const Json& whole) {
  return Report(Replace(whole));
}

bool SaveFile::Report(bool isWritten) {
  if (isWritten == _isFailing) {
    Complain(isWritten ? _path + " is written again"
                       : _path + " can't be written: " + std::strerror(errno) + ". The server keeps trying.");
  }
  _isFailing = !isWritten;
  return isWritten;
}

bool SaveFile::Append(const Json& change) {
  constexpr std::uintmax_t ROOM = 1 << 20;
  std::error_code none;
  // A whole of 3 MiB may grow to 7 MiB with its changes before it is written anew. If the size
  // can't be read, it doesn't match either.
  if (_length == 0 || _length > 2 * _wholeLength + ROOM || std::filesystem::file_size(_path, none) != _length) {
    return false;
  }
  // Without indentation the text has no line break inside, so a missing one at the end shows Read
  // that the change was cut off.
  const std::string line = change.dump(-1, ' ', false, Json::error_handler_t::replace) + '\n';
  const bool isStored = Store(_path, O_WRONLY | O_APPEND, line);
  _length = isStored ? _length + line.size() : 0;
  return isStored;
}

bool SaveFile::Replace(const Json& whole) {
  const std::string text = whole.dump(1, ' ', false, Json::error_handler_t::replace) + '\n';
  const std::string fresh = _path + ".new";
  // The order matters: the new text is on the disk before it takes the name, and the folder is
  // synced last so that the renaming lasts too. A stop in between leaves the old file or the new
  // one under the name.
  const bool isStored = Store(fresh, O_WRONLY | O_CREAT | O_TRUNC, text) &&
                        std::rename(fresh.c_str(), _path.c_str()) == 0 &&
                        Store(std::filesystem::absolute(_path).parent_path(), O_RDONLY | O_DIRECTORY, {});
  _length = _wholeLength = isStored ? text.size() : 0;
  return isStored;
}

}  // namespace server
