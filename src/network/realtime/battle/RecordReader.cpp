/*
 * Builds and throws the errors of RecordReader, outside its templates, so that each instance of
 * them only calls a function.
 */
#include "network/realtime/battle/RecordReader.h"

#include "engine/core/Error.h"
#include "engine/reflect/ClassInfo.h"
#include "engine/text/Format.h"
#include "foundation/LogTexts.h"

namespace Vexil::Network::Nexar::Battle {
namespace {

// Ends with a space because the callers append the rest of the sentence directly.
std::string Place(const std::type_info& record, std::uint8_t key) {
  return Format("[{0}] Key {1} ", NameOfRecord(record), key);
}

}  // namespace

std::string NameOfRecord(const std::type_info& record) {
  return ShortNameOf(record);
}

// RecordReader::Number ends here when a conversion throws, so its callers get a BadCast that names
// record and key.
void ThrowUnreadable(const std::type_info& record, std::uint8_t key, const std::string& reason) {
  throw engine::BadCast(Place(record, key) + "can't be read: " + reason);
}

void ThrowKeyMissing(const std::type_info& record, std::uint8_t key) {
  throw engine::KeyMissing(Place(record, key) + "is missing");
}

void ThrowWrongType(const std::type_info& record, std::uint8_t key, const engine::Value& value,
                    const engine::ValueType& wanted) {
  throw engine::BadCast(Place(record, key) + "holds " + value.TypeName() + ", not " + wanted.Name);
}

}  // namespace Vexil::Network::Nexar::Battle
