#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

using Bytes = std::vector<std::uint8_t>;

template <class T>
concept WireNumber = std::is_arithmetic_v<T>;

// Collects bytes to send. Numbers go out big-endian, as wide as their type.
class WireWriter {
 public:
  WireWriter() { _bytes.reserve(256); }

  template <WireNumber... T>
  void Write(T... numbers) {
    (Put(numbers), ...);
  }
  void WriteBytes(std::span<const std::uint8_t> bytes) { _bytes.insert(_bytes.end(), bytes.begin(), bytes.end()); }
  // One byte below 128, at most five.
  void WriteLength(std::size_t length);
  // What is written from BeginPart to EndPart is preceded by its length, in two bytes.
  std::size_t BeginPart() {
    Write(std::uint16_t{0});
    return _bytes.size();
  }
  void EndPart(std::size_t begin);

  std::size_t Size() const { return _bytes.size(); }
  const Bytes& Written() const { return _bytes; }
  Bytes Take() { return std::move(_bytes); }
  void Clear() { _bytes.clear(); }

 private:
  template <class T>
  void Put(T number) {
    std::uint8_t raw[sizeof(T)];
    std::memcpy(raw, &number, sizeof(T));
    std::reverse(raw, raw + sizeof(T));
    _bytes.insert(_bytes.end(), raw, raw + sizeof(T));
  }

  Bytes _bytes;
};

// Reads what a WireWriter wrote. Reading past the end throws OutOfRange.
class WireReader {
 public:
  explicit WireReader(std::span<const std::uint8_t> bytes) : _bytes(bytes) {}

  template <WireNumber T>
  T Read() {
    const std::span<const std::uint8_t> source = ReadBytes(sizeof(T));
    if constexpr (std::is_same_v<T, bool>) {
      return source[0] != 0;
    } else {
      std::uint8_t raw[sizeof(T)];
      std::reverse_copy(source.begin(), source.end(), raw);
      T number;
      std::memcpy(&number, raw, sizeof(T));
      return number;
    }
  }
  template <WireNumber... T>
  void Read(T&... numbers) {
    ((numbers = Read<T>()), ...);
  }
  std::span<const std::uint8_t> ReadBytes(std::size_t count) {
    if (count > _bytes.size()) {
      ThrowShort();
    }
    const std::span<const std::uint8_t> part = _bytes.first(count);
    _bytes = _bytes.subspan(count);
    return part;
  }
  std::size_t ReadLength();
  // The bytes between BeginPart and EndPart.
  WireReader ReadPart() { return WireReader(ReadBytes(Read<std::uint16_t>())); }
  // A count of things that take at least so many bytes each: more than the bytes left can hold throws.
  std::size_t ReadCount(std::size_t bytesEach = 1);

  std::size_t Left() const { return _bytes.size(); }

 private:
  [[noreturn]] static void ThrowShort();

  std::span<const std::uint8_t> _bytes;
};

}  // namespace engine
