/*
 * Encodes lengths in groups of seven bits, lowest first, where a set top bit announces another
 * byte, and checks announced sizes before anyone relies on them.
 */
#include "engine/realtime/Wire.h"

#include "engine/core/Error.h"

namespace engine {

void WireWriter::WriteLength(std::size_t length) {
  if (length > UINT32_MAX) {
    throw Overflow("Too long to be sent");
  }
  for (; length >= 0x80; length >>= 7) {
    // 300 goes out as 0xAC, 0x02.
    Write(static_cast<std::uint8_t>(length | 0x80));
  }
  Write(static_cast<std::uint8_t>(length));
}

void WireWriter::EndPart(std::size_t begin) {
  const std::size_t length = _size - begin;
  if (length > UINT16_MAX) {
    throw Overflow("Too long to be sent");
  }
  // Fills the two bytes that BeginPart left free before this position.
  Put(&_bytes[begin - 2], static_cast<std::uint16_t>(length));
}

std::size_t WireReader::ReadLength() {
  std::uint64_t length = 0;
  for (int shift = 0; shift < 35; shift += 7) {
    const std::uint8_t part = Read<std::uint8_t>();
    length |= std::uint64_t{part & 0x7Fu} << shift;
    if (part < 0x80) {
      return length;
    }
  }
  throw ParseError("A length of more than five bytes");
}

std::size_t WireReader::ReadCount(std::size_t bytesEach) {
  const std::size_t count = ReadLength();
  // Dividing can't overflow as a product could; bytesEach must not be 0.
  if (count > _bytes.size() / bytesEach) {
    ThrowShort();
  }
  return count;
}

void WireReader::ThrowShort() {
  throw OutOfRange("The message ends too early");
}

}  // namespace engine
