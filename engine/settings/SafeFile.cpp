/*
 * Reads and replaces whole files through POSIX calls, so that a stop halfway leaves no
 * half-written file under the real name. A new text goes to a neighbour file, is forced to the
 * disk and only then renamed over the old one.
 */
#include "engine/settings/SafeFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/core/Error.h"

namespace engine {

namespace {

class Descriptor {
 public:
  // The mode 0600 counts only when the open creates the file; an existing one keeps its rights.
  Descriptor(const std::string& path, int flags) : _number(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
  ~Descriptor() {
    if (_number >= 0) {
      close(_number);
    }
  }
  // Two copies would close the same number twice, and by then it might belong to another file.
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;

  // Like all that follows, false with the reason in errno.
  bool IsOpen() const { return _number >= 0; }
  bool Write(std::string_view text) const {
    while (!text.empty()) {
      const ssize_t written = write(_number, text.data(), text.size());
      if (written < 0 && errno != EINTR) {
        return false;
      }
      // A write may take only part: of 10 bytes with 4 written, the last 6 go round again. An
      // interrupted one removes nothing and is repeated.
      text.remove_prefix(written < 0 ? 0 : static_cast<std::size_t>(written));
    }
    return true;
  }
  bool Sync() const { return fsync(_number) == 0; }

 private:
  int _number;
};

}  // namespace

std::string ReadWholeFile(const std::string& path) {
  std::ostringstream text;
  // Binary mode keeps the bytes as they are, which keys need. An empty file gives the same "" as a
  // missing one.
  text << std::ifstream(path, std::ios::binary).rdbuf();
  return text.str();
}

std::string SetAside(const std::string& path) {
  const std::string beside = path + ".broken";
  std::error_code failed;
  std::filesystem::rename(path, beside, failed);
  return failed ? path : beside;
}

void ReplaceFile(const std::string& path, std::string_view text) {
  const std::filesystem::path folder = std::filesystem::path(path).parent_path();
  std::error_code ignored;
  if (!folder.empty()) {
    std::filesystem::create_directories(folder, ignored);
  }
  // In the same folder, hence on the same file system, where a rename can swap the files in one
  // step.
  const std::string beside = path + ".new";
  std::filesystem::remove(beside, ignored);  // one left by a crash, maybe with other rights
  {
    // O_EXCL refuses an existing file, which is why a leftover is removed first.
    const Descriptor file(beside, O_WRONLY | O_CREAT | O_EXCL);
    if (!file.IsOpen() || !file.Write(text) || !file.Sync()) {
      throw InvalidOperation("The file can't be written: " + beside + ": " + std::strerror(errno));
    }
  }
  if (std::rename(beside.c_str(), path.c_str()) != 0) {
    throw InvalidOperation("The file can't be replaced: " + path + ": " + std::strerror(errno));
  }
  // The new name must last too.
  Descriptor(folder.empty() ? "." : folder.string(), O_RDONLY | O_DIRECTORY).Sync();
}

}  // namespace engine
