// Stream sockets that hardly hold up the game: connecting is polled, names are resolved on another thread, receiving
// takes what is there, and sending gives up after a while.
#pragma once
#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace engine {

class TcpSocket {
 public:
  TcpSocket();
  explicit TcpSocket(int descriptor);  // takes a connected one over
  ~TcpSocket();
  TcpSocket(const TcpSocket&) = delete;

  // Starts to connect to a name or a literal address, IPv4 or IPv6; what was open before is closed.
  void Connect(const std::string& host, int port);
  // Continues to connect; true while the socket is neither connected nor failed.
  bool Connecting();
  bool Connected() const { return mConnected; }
  // Why connecting, sending or receiving failed; empty while all is well.
  const std::string& Error() const { return mError; }
  void Close();

  // Whether Receive would find something: bytes, the end or an error. Never waits.
  bool Readable() const;
  // How many bytes were taken; 0 when the peer closed the connection, -1 on an error.
  int Receive(std::span<uint8_t> into);
  // Sends all bytes, or closes the socket and returns false: after half a message nothing else may follow.
  bool Send(std::string_view bytes, float timeout = 5);
  // Sends what the system takes without waiting, and returns how many bytes that were. An error closes the socket.
  size_t SendSome(std::string_view bytes);

 private:
  struct Lookup;
  void Opened();
  bool Fail(std::string reason);

  int mDescriptor = -1;
  bool mConnected = false;
  std::string mError;
  std::shared_ptr<Lookup> mLookup;  // while it connects
};

// Takes connections on this machine only: the local server and tests.
class TcpListener {
 public:
  explicit TcpListener(int port);  // 0: any free port. Throws when the port is taken.
  ~TcpListener();
  TcpListener(const TcpListener&) = delete;
  int Port() const { return mPort; }
  std::unique_ptr<TcpSocket> Accept();  // null when nobody waits

 private:
  int mDescriptor = -1;
  int mPort = 0;
};

}  // namespace engine
