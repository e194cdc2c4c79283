#include "engine/core/Log.h"

#include <sys/stat.h>

#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <mutex>

#include "engine/core/LogOutput.h"
#include "engine/core/Managed.h"

namespace engine {

bool Log::Enabled = true;

namespace {

struct State {
  std::recursive_mutex Mutex;
  std::vector<std::string> Keys;
  std::vector<std::string> Secrets;
  Log::Reporter Report;
  std::string Path;
  std::ofstream File;
  bool Verbose = true;
  Event<const std::string&, const std::string&, LogType> OnMessage;
};
State& Shared() {
  static State* state = new State;  // the last objects of the program still log
  return *state;
}

bool IsWord(char c) {
  return std::isalnum(static_cast<unsigned char>(c)) != 0 || c == '_';
}

// The end of the value that follows a key: a quoted text, or all up to the next separator.
std::size_t ValueEnd(const std::string& text, std::size_t start) {
  if (start < text.size() && (text[start] == '"' || text[start] == '\'')) {
    std::size_t end = start + 1;
    while (end < text.size() && text[end] != text[start]) {
      end += text[end] == '\\' ? 2 : 1;
    }
    return std::min(end, text.size());
  }
  const std::size_t end = text.find_first_of("&,;}\n\r\t \"'<>)", start);
  return end == std::string::npos ? text.size() : end;
}

void HideValues(std::string& text, const std::string& key) {
  for (std::size_t at = text.find(key); at != std::string::npos; at = text.find(key, at)) {
    std::size_t place = at + key.size();
    const bool wholeWord = (at == 0 || !IsWord(text[at - 1])) && (place == text.size() || !IsWord(text[place]));
    at = place;
    if (!wholeWord) {
      continue;
    }
    // The key may be quoted, and blanks may stand around its sign.
    while (place < text.size() &&
           (text[place] == '"' || text[place] == '\'' || text[place] == '\\' || text[place] == ' ')) {
      ++place;
    }
    if (place == text.size() || (text[place] != '=' && text[place] != ':')) {
      continue;
    }
    ++place;
    while (place < text.size() && (text[place] == ' ' || text[place] == '\\')) {
      ++place;
    }
    const std::size_t end = ValueEnd(text, place);
    const std::size_t from = place < text.size() && (text[place] == '"' || text[place] == '\'') ? place + 1 : place;
    if (from < end) {
      text.replace(from, end - from, "***");
      at = from + 3;
    }
  }
}

// Errors are logged where exceptions end, so none may start here.
template <class F>
void Contained(F&& listener) {
  try {
    listener();
  } catch (...) {
    std::fputs("A listener of the log failed\n", stderr);
  }
}

// Lines carry tags such as <color=red> for the console on the screen.
std::string WithoutTags(std::string line) {
  for (const char* tag : {"<color=", "</color>", "<b>", "</b>"}) {
    for (std::size_t at = line.find(tag); at != line.npos && line.find('>', at) != line.npos; at = line.find(tag, at)) {
      line.erase(at, line.find('>', at) - at + 1);
    }
  }
  return line;
}

std::string Clock() {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  char text[16];
  std::strftime(text, sizeof text, "%H:%M:%S ", &local);
  return text;
}

// While the servers are away the links fill some megabytes an hour.
constexpr std::streamoff LONGEST_FILE = 16 << 20;  // bytes

// Goes on with the file of before when there can be no other.
void BeginFile(State& state) {
  std::error_code ignored;
  std::filesystem::rename(state.Path, state.Path + ".old", ignored);
  const mode_t old = umask(077);  // others can't open it even in its first moment
  std::ofstream fresh(state.Path);
  umask(old);
  if (fresh.is_open()) {
    state.File = std::move(fresh);
  }
}

// Exceptions come without a place: they have their stack.
void Print(State& state, LogType type, const std::string& line, const std::string& stack, const Log::Place* place) {
  if (state.Verbose || type != LogType::Log) {
    std::FILE* out = type == LogType::Log ? stdout : stderr;
    std::fprintf(out, "%s\n", line.c_str());
    std::fflush(out);
  }
  if (state.File.is_open()) {
    state.File.clear();  // a full disk may have room again
    if (state.File.tellp() > LONGEST_FILE) {
      BeginFile(state);
    }
    const char* level = type == LogType::Log ? "" : type == LogType::Warning ? "Warning: " : "Error: ";
    std::string entry = Clock();
    if (place != nullptr) {
      const std::string_view file = place->file_name();
      entry.append(file.substr(file.rfind('/') + 1)).append(":" + std::to_string(place->line()) + "  ");
    }
    // At once, so that a full disk leaves no half ones for later.
    state.File << entry.append(level).append(line).append(stack.empty() ? "" : "\n").append(stack) << std::endl;
  }
}

void Write(LogType type, std::string_view text, const std::string& stack, const Log::Place* place) {
  const std::string line = Log::Mask(text);
  State& state = Shared();
  // Listeners too are called under the lock: they hear one line at a time, whatever thread logs it.
  const std::scoped_lock lock(state.Mutex);
  Print(state, type, WithoutTags(line), stack, place);
  // What a listener logs itself is not raised again.
  thread_local bool raising = false;
  if (!std::exchange(raising, true)) {
    Contained([&] { state.OnMessage(line, stack, type); });
    raising = false;
  }
}

std::string Compose(std::string_view text, const Managed* context, std::string_view tag) {
  std::string line;
  if (!tag.empty()) {
    line.append(tag).append(": ");
  }
  line.append(text);
  if (context != nullptr) {
    line.append(" (").append(context->Name()).append(")");
  }
  return line;
}

}  // namespace

void LogOutput::UseFile(const std::string& path, bool verbose) {
  State& state = Shared();
  const std::scoped_lock lock(state.Mutex);
  std::error_code ignored;
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
  state.Path = path;
  state.File = {};
  BeginFile(state);
  // Without the file nothing may get lost.
  state.Verbose = verbose || !state.File.is_open();
}

Event<const std::string&, const std::string&, LogType>& Log::OnMessage() {
  return Shared().OnMessage;
}

void Log::Info(std::string_view text, const Managed* context, std::string_view tag, const Place& place) {
  if (Enabled) {
    Write(LogType::Log, Compose(text, context, tag), {}, &place);
  }
}
void Log::Warning(std::string_view text, const Managed* context, std::string_view tag, const Place& place) {
  if (Enabled) {
    Write(LogType::Warning, Compose(text, context, tag), {}, &place);
  }
}
void Log::Error(std::string_view text, const Managed* context, std::string_view tag, const Place& place) {
  if (Enabled) {
    Write(LogType::Error, Compose(text, context, tag), {}, &place);
  }
}

void Log::Exception(const std::exception& error) {
  const auto* own = dynamic_cast<const engine::Error*>(&error);
  const std::string type = own != nullptr ? own->TypeName() : "Exception";
  const std::string message = Mask(error.what());
  const std::string stack = own != nullptr ? own->StackTrace() : std::string();
  Write(LogType::Exception, type + ": " + message, stack, nullptr);
  Reporter report;
  {
    const std::scoped_lock lock(Shared().Mutex);
    report = Shared().Report;
  }
  if (report) {
    Contained([&] { report(type, message, stack); });
  }
}

void Log::CurrentException() {
  try {
    throw;
  } catch (const std::exception& error) {
    Exception(error);
  } catch (...) {
    Exception(engine::Error("Something that is no exception was thrown"));
  }
}

std::string Log::Mask(std::string_view text) {
  std::string line(text);
  State& state = Shared();
  const std::scoped_lock lock(state.Mutex);
  for (const std::string& secret : state.Secrets) {
    for (std::size_t at = line.find(secret); at != std::string::npos; at = line.find(secret, at + 3)) {
      line.replace(at, secret.size(), "***");
    }
  }
  for (const std::string& key : state.Keys) {
    HideValues(line, key);
  }
  return line;
}

void Log::HideValuesOf(std::vector<std::string> keys) {
  const std::scoped_lock lock(Shared().Mutex);
  Shared().Keys = std::move(keys);
}

void Log::HideText(std::string secret) {
  const std::scoped_lock lock(Shared().Mutex);
  if (secret.size() >= 4 &&
      std::find(Shared().Secrets.begin(), Shared().Secrets.end(), secret) == Shared().Secrets.end()) {
    Shared().Secrets.push_back(std::move(secret));
  }
}

void Log::SetReporter(Reporter reporter) {
  const std::scoped_lock lock(Shared().Mutex);
  Shared().Report = std::move(reporter);
}

}  // namespace engine
