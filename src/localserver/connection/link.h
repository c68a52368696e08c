// One client's connection, as the game and the chat server see it: frames, handshake, cipher, and what goes wrong on
// request.
#pragma once
#include <chrono>
#include <memory>
#include <optional>
#include <string>

#include "engine/device/tcp.h"
#include "net/crypto.h"
#include "net/frames.h"

namespace localserver {

// What tests make a server do to all its connections.
struct Faults {
  bool hold = false;               // nothing goes out: answers come late, and several at once
  std::size_t piece = 0;           // at most so many bytes go out in a step; 0: all
  std::optional<std::size_t> in;   // after receiving so many more bytes, the connection breaks
  std::optional<std::size_t> out;  // after sending so many more bytes, the connection breaks
  bool badHandshake = false;       // one of a wrong length
};

class Link {
 public:
  Link(std::unique_ptr<engine::TcpSocket> socket, std::uint32_t id, Faults& faults)
      : id(id), mSocket(std::move(socket)), mFaults(faults) {}

  void Receive();  // takes what is there; once a step
  // The next frame that its server has to answer, with its payload deciphered. Throws std::runtime_error on damaged
  // ones.
  std::optional<net::Frame> Next();
  void Write(std::uint8_t type, std::string payload);
  void Flush();  // sends what the client takes of it; at the end of a step
  bool IsOpen() const { return mSocket->Connected(); }
  void Close() { mSocket->Close(); }

  std::uint32_t id;          // a resume takes over that of the lost connection
  std::string key;           // of payloads, from the handshake on
  std::string clientDigest;  // names the client
  std::chrono::steady_clock::time_point lastHeard = std::chrono::steady_clock::now();

 private:
  void Welcome(const net::Frame& handshake);

  std::unique_ptr<engine::TcpSocket> mSocket;
  Faults& mFaults;
  net::FrameReader mReader;
  std::optional<net::RC4> mCipher;
  std::uint32_t mPackageId = 0;
  std::string mOut;
  bool mBreaks = false;  // at the end of this step
};

}  // namespace localserver
