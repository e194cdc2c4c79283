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
  for (ssize_t count = 0; !text.empty() && (count = write(file, text.data(), text.size())) > 0;) {
    text.remove_prefix(count);
  }
  const bool isStored = text.empty() && fsync(file) == 0;
  const int reason = errno;
  close(file);
  errno = reason;
  return isStored;
}

}  // namespace

SaveFile::SaveFile(std::string path) : _path(std::move(path)) {
  std::error_code unmade;  // opening the lock tells it
  std::filesystem::create_directories(std::filesystem::absolute(_path).parent_path(), unmade);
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
  std::ifstream stream(_path);
  if (!stream) {
    throw std::runtime_error(_path + " can't be read: " + std::strerror(errno));
  }
  const std::string text(std::istreambuf_iterator<char>(stream), {});
  try {
    take(Json::parse(text));
  } catch (const Json::parse_error& error) {
    const auto line = std::ranges::count(std::string_view(text).substr(0, error.byte - 1), '\n') + 1;
    throw std::runtime_error(_path + " is damaged in line " + std::to_string(line) + wayOut);
  } catch (const Json::exception&) {
    throw std::runtime_error(_path + " holds something else than players" + wayOut);
  }
}

bool SaveFile::Write(const Json& content) {
  std::string text = content.dump(1, ' ', false, Json::error_handler_t::replace) + '\n';
  const bool isWritten = text == _written || Replace(text);
  if (isWritten == _isFailing) {
    Complain(isWritten ? _path + " is written again"
                       : _path + " can't be written: " + std::strerror(errno) + ". The server keeps trying.");
  }
  _isFailing = !isWritten;
  if (isWritten) {
    _written = std::move(text);
  }
  return isWritten;
}

bool SaveFile::Replace(const std::string& text) const {
  const std::string fresh = _path + ".new";
  return Store(fresh, O_WRONLY | O_CREAT | O_TRUNC, text) && std::rename(fresh.c_str(), _path.c_str()) == 0 &&
         Store(std::filesystem::absolute(_path).parent_path(), O_RDONLY | O_DIRECTORY, {});
}

}  // namespace server
