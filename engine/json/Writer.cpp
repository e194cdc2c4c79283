/*
 * Builds JSON text by appending to one string, beside a stack of the closing brackets still due;
 * commas follow from the last character written.
 */
#include "engine/json/Writer.h"

#include "engine/core/Error.h"

namespace engine {

void JsonWriter::Separate() {
  // After {, [ or : no comma is due, after anything else one is: 1, then 2, gives 1,2.
  if (!_text.empty() && std::string_view("{[:").find(_text.back()) == std::string_view::npos) {
    _text += ',';
  }
}

JsonWriter& JsonWriter::Open(char open, char close) {
  Separate();
  _text += open;
  _open += close;
  return *this;
}

JsonWriter& JsonWriter::End() {
  if (_open.empty()) {
    throw InvalidOperation("No JSON object or array is open");
  }
  _text += _open.back();
  _open.pop_back();
  return *this;
}

JsonWriter& JsonWriter::Key(std::string_view key) {
  Separate();
  _text += Json::Quote(key);
  _text += ':';
  return *this;
}

JsonWriter& JsonWriter::Raw(std::string_view json) {
  Separate();
  _text += json;
  return *this;
}

}  // namespace engine
