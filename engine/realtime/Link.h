#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <span>

#include "engine/realtime/Messages.h"
#include "engine/realtime/Wire.h"

namespace engine {

// Estimates the delay to the other end and its clock, from the time stamps that travel with the messages.
// All times are in milliseconds and wrap.
class LinkClock {
 public:
  void WriteStamp(WireWriter& out, std::uint32_t now) const;
  void ReadStamp(WireReader& in, std::uint32_t now);

  bool IsKnown() const { return _isKnown; }
  int RoundTripTime() const { return static_cast<int>(_delay + 0.5f); }
  // After this long without an answer a message counts as lost.
  std::uint32_t Patience() const;
  // Brings the estimate of the other end's clock nearer to what the stamps say, in steps too small to notice.
  void Follow(std::uint32_t now);
  std::uint32_t RemoteTime(std::uint32_t now) const { return now + _offset; }

 private:
  struct Sample {
    std::int32_t Delay = INT32_MAX;
    std::uint32_t Offset = 0;
  };

  bool _isKnown = false;
  float _delay = 0;
  float _deviation = 0;
  // What the other end sent last, and when it came.
  std::uint32_t _remoteStamp = 0;
  std::uint32_t _stampedAt = 0;
  bool _hasStamp = false;
  // The quickest answer of each half second tells the offset best.
  std::array<Sample, 16> _samples;
  std::size_t _newest = 0;
  std::uint32_t _sampledAt = 0;
  std::uint32_t _offset = 0;
  std::uint32_t _followedAt = 0;
};

// Carries messages over an unsafe wire. It knows no sockets: the owner hands it what came in, and is handed what is to
// go out.
class Link {
 public:
  // Sends bytes and says how many were taken.
  using Output = std::function<std::size_t(std::span<const std::uint8_t>)>;

  static constexpr std::size_t LONGEST_MESSAGE = 2 << 20;
  static constexpr std::size_t LONGEST_QUEUE = 8 << 20;

  explicit Link(std::uint32_t now) : _heardAt(now), _sentAt(now) {}
  virtual ~Link() = default;

  // False when the message is too long, or too much is waiting.
  virtual bool Send(std::span<const std::uint8_t> message, bool reliable, std::uint8_t channel) = 0;
  virtual void Receive(std::span<const std::uint8_t> bytes, std::uint32_t now) = 0;
  virtual void Flush(std::uint32_t now, const Output& output) = 0;
  // Nothing waits to be sent or confirmed.
  virtual bool IsDrained() const = 0;
  // How long the other end has neither sent nor confirmed anything.
  virtual std::uint32_t SilentFor(std::uint32_t now) const { return now - _heardAt; }

  // The next message that came in.
  std::optional<Bytes> Next();
  // The other end breaks the rules; nothing more can be read.
  bool IsBroken() const { return _isBroken; }
  bool HasHeard() const { return _hasHeard; }
  const LinkClock& Clock() const { return _clock; }
  // Longer messages break the link. Strangers needn't be trusted with much memory.
  void LimitIncoming(std::size_t longest) { _longestIncoming = longest; }
  // Sends time stamps soon, and asks for those of the other end.
  void AskForTime() { _asksForTime = true; }

 protected:
  static constexpr std::uint32_t PULSE = 1000;  // an idle link sends this often

  void Heard(std::uint32_t now);
  // Puts a message into the inbox. An empty one throws, since not even its kind could be read.
  void Take(std::span<const std::uint8_t> message);

  // The reliable messages form one stream, in which each is preceded by its length.
  bool Enqueue(std::uint8_t kind, std::span<const std::uint8_t> head, std::span<const std::uint8_t> message);
  // Cuts messages out of the stream as they become complete.
  void Append(std::span<const std::uint8_t> bytes, std::uint32_t now);
  virtual void Deliver(std::span<const std::uint8_t> frame, std::uint32_t now) = 0;

  Bytes _outgoing;
  std::size_t _outgoingDone = 0;
  Bytes _incoming;
  std::size_t _longestIncoming = LONGEST_MESSAGE;
  std::deque<Bytes> _inbox;
  LinkClock _clock;
  std::uint32_t _heardAt;
  std::uint32_t _sentAt;
  bool _hasHeard = false;
  bool _isBroken = false;
  bool _asksForTime = false;
};

// Over datagrams, which may get lost, doubled and overtaken.
class DatagramLink : public Link {
 public:
  static constexpr std::size_t LONGEST_PACKET = 1200;

  // The client draws the id; nobody who can't see the packets can guess it.
  DatagramLink(std::uint64_t id, std::uint32_t now, std::size_t longestPacket = LONGEST_PACKET)
      : Link(now), _id(id), _longestPacket(longestPacket) {}

  // The id that a packet bears, when it is long enough to be one.
  static std::optional<std::uint64_t> IdOf(std::span<const std::uint8_t> packet);
  // Whether the packet holds the beginning of a connection.
  static bool IsFirst(std::span<const std::uint8_t> packet);

  bool Send(std::span<const std::uint8_t> message, bool reliable, std::uint8_t channel) override;
  void Receive(std::span<const std::uint8_t> packet, std::uint32_t now) override;
  void Flush(std::uint32_t now, const Output& output) override;
  bool IsDrained() const override { return _pieces.empty() && _outgoing.size() == _outgoingDone; }
  std::uint32_t SilentFor(std::uint32_t now) const override;

 private:
  static constexpr std::uint32_t WINDOW = 64;  // pieces on their way, as many as a packet can confirm

  // A part of the reliable stream.
  struct Piece {
    Bytes Content;
    std::uint32_t SentAt = 0;
    int Tries = 0;
    bool Arrived = false;
  };

  void Deliver(std::span<const std::uint8_t> frame, std::uint32_t now) override;
  void DeliverIfNewest(WireReader& in);
  void TakeConfirmation(std::uint32_t expected, std::uint64_t ahead, std::uint32_t now);
  void TakePiece(std::uint32_t number, std::span<const std::uint8_t> content, std::uint32_t now);
  void CutPieces(std::uint32_t now);
  bool IsDue(const Piece& piece, std::uint32_t now) const;
  void BeginPacket(std::uint32_t now);

  std::uint64_t _id;
  std::size_t _longestPacket;
  WireWriter _packet;
  bool _owesAnswer = false;

  std::deque<Bytes> _unreliable;
  std::array<std::uint16_t, 256> _lastSent{};
  std::array<std::uint16_t, 256> _lastReceived{};

  std::deque<Piece> _pieces;
  std::uint32_t _firstPiece = 0;
  std::uint32_t _progressAt = 0;
  std::uint32_t _newestArrival = 0;  // when the latest of the pieces that arrived was sent

  std::uint32_t _expected = 0;
  std::array<std::optional<Bytes>, WINDOW> _ahead;
};

// Over a stream, which does most by itself.
class StreamLink : public Link {
 public:
  explicit StreamLink(std::uint32_t now);

  bool Send(std::span<const std::uint8_t> message, bool reliable, std::uint8_t channel) override;
  void Receive(std::span<const std::uint8_t> bytes, std::uint32_t now) override;
  void Flush(std::uint32_t now, const Output& output) override;
  bool IsDrained() const override { return _outgoing.size() == _outgoingDone; }

 private:
  void Deliver(std::span<const std::uint8_t> frame, std::uint32_t now) override;
  void WriteStamp(std::uint8_t kind, std::uint32_t now);
};

std::unique_ptr<Link> MakeLink(ConnectionProtocol protocol, std::uint64_t id, std::uint32_t now);

}  // namespace engine
