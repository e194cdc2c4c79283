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
  template <WireNumber... T>
  void Write(T... numbers) {
    std::uint8_t* place = Grow((sizeof(T) + ... + 0));
    ((Put(place, numbers), place += sizeof(T)), ...);
  }
  void WriteBytes(std::span<const std::uint8_t> bytes) { std::ranges::copy(bytes, Grow(bytes.size())); }
  // One byte below 128, at most five.
  void WriteLength(std::size_t length);
  // What is written from BeginPart to EndPart is preceded by its length, in two bytes.
  std::size_t BeginPart() {
    Grow(2);
    return _size;
  }
  void EndPart(std::size_t begin);

  std::size_t Size() const { return _size; }
  // Until the next call that writes.
  std::span<const std::uint8_t> Written() const { return {_bytes.data(), _size}; }
  Bytes Take() {
    _bytes.resize(std::exchange(_size, 0));
    return std::move(_bytes);
  }
  void Clear() { _size = 0; }

 private:
  std::uint8_t* Grow(std::size_t count) {
    if (_bytes.size() - _size < count) {
      _bytes.resize(std::max<std::size_t>({256, 2 * _bytes.size(), _size + count}));
    }
    return _bytes.data() + std::exchange(_size, _size + count);
  }
  template <class T>
  static void Put(std::uint8_t* place, T number) {
    std::memcpy(place, &number, sizeof(T));
    std::reverse(place, place + sizeof(T));
  }

  Bytes _bytes;  // longer than what is written
  std::size_t _size = 0;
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
