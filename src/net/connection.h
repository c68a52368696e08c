// One connection to a game or chat server. Its owner makes a new one for every attempt, with std::make_shared, and
// calls Update() once a frame. The socket closes with the last reference.
//
//   mConn = std::make_shared<Connection>();
//   co_await mConn->Open(host, port, account, 15);
//   if (mConn->IsReady()) mConn->Send(payload);
//   else Log::Info("{}", mConn->GetLastError());
#pragma once
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/device/tcp.h"
#include "engine/scene/routine.h"
#include "net/crypto.h"
#include "net/frames.h"

namespace net {

class Connection : public std::enable_shared_from_this<Connection> {
 public:
  // `packageIds` is false for earlier servers, whose frames have none. They give no connection id either, and know
  // neither resumes nor pushes.
  explicit Connection(bool packageIds = true) : mPackageIds(packageIds), mReader(packageIds) {}

  // Connects, tells the server who is there and agrees the payload key. When it fails, the socket is closed. `timeout`
  // counts real seconds, for each half.
  engine::Routine<> Open(std::string host, int port, std::string clientKey, float timeout);
  // Whether the server still answers.
  engine::Routine<bool> Ping(float timeout);
  // Takes over the session of `old`, whose connection was lost, and brings the answer to the call that went out under
  // `packageId`; none when the server refuses or never got that call.
  engine::Routine<std::optional<std::string>> Fix(std::shared_ptr<const Connection> old, float timeout,
                                                  uint32_t packageId);

  // Handles one frame or receives once, never both, and never waits. False when the connection is of no more use.
  bool Update();
  std::optional<std::string> GetRPCPackage();  // the oldest call payload, deciphered
  uint64_t GetNotifyCode();                    // the oldest push code; 0 when there is none

  // Sends a call payload and gives the package id it went out under. Nothing on an error or unless IsReady().
  std::optional<uint32_t> Send(std::string payload);

  void Disconnect() { mSocket.Close(); }
  bool IsConnected() const { return mSocket.Connected(); }
  bool IsReady() const { return IsConnected() && mCipher; }  // for calls
  uint32_t GetCurrentPackageId() const { return mCurrentPackageId; }
  const std::string& GetLastError() const { return mLastError; }

  bool loggedIn = false;  // on a game server: it knows the player. The game client keeps this.

 private:
  engine::Routine<> Handshake(std::string clientKey, float timeout);
  bool SendPackage(Header type, std::string_view payload);
  // Sends a question and waits for its reply, whose type has the next number.
  engine::Routine<std::optional<std::string>> Ask(Header question, std::string payload, float timeout);
  void Receive();
  void HandlePackage(Frame frame);
  bool Fail(std::string error);

  bool mPackageIds;
  std::string mLastError;
  engine::TcpSocket mSocket;
  FrameReader mReader;
  std::string mKey;                         // of payloads; 8 bytes after the handshake
  std::optional<RC4> mCipher;               // with that key
  uint32_t mConnId = 0;                     // given by the server
  uint32_t mCurrentPackageId = 0;           // every frame sent echoes the id of the last one received
  std::map<uint8_t, std::string> mReplies;  // by type, until taken; the first of its type counts
  std::deque<std::string> mRPCPackages;
  std::deque<uint64_t> mNotifyPackages;
};

}  // namespace net
