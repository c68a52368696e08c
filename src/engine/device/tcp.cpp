/*
 * Connects, reads and writes without blocking, driven by polling. Connect fills a Lookup, at once
 * for a literal address and otherwise on a detached thread; repeated calls of Connecting then walk
 * its addresses until one answers or none is left. Opened marks the socket usable, and Fail is the
 * common way out: it closes and keeps the reason. The listener hands each accepted descriptor to a
 * TcpSocket that is connected from the start.
 */
#include "engine/device/tcp.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <thread>

namespace engine {

// The addresses of one name, tried one after another. Resolving cannot be broken off, so its thread shares this with
// the socket and may outlive it.
struct TcpSocket::Lookup {
  std::atomic<bool> done = false;
  int error = 0;
  addrinfo* addresses = nullptr;
  const addrinfo* next = nullptr;
  std::string reason = "no address";  // why the last one failed

  void Resolve(const std::string& host, int port, int flags) {
    const addrinfo hints{.ai_flags = flags, .ai_family = AF_UNSPEC, .ai_socktype = SOCK_STREAM};
    error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &addresses);
    next = addresses;
    // Stored last: whoever sees done as true also sees the error and the addresses written before
    // it.
    done = true;
  }
  // A socket that is connecting to the next address; -1 when none is left.
  int TryNext() {
    while (next) {
      // Moves on before the attempt, so no address is tried twice; the head of the list stays in
      // addresses for freeaddrinfo.
      const addrinfo& address = *std::exchange(next, next->ai_next);
      const int descriptor = socket(address.ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
      if (connect(descriptor, address.ai_addr, address.ai_addrlen) == 0 || errno == EINPROGRESS) return descriptor;
      reason = std::strerror(errno);
      if (descriptor >= 0) close(descriptor);
    }
    return -1;
  }
  ~Lookup() {
    if (addresses) freeaddrinfo(addresses);
  }
};

// Errors and hang-ups count as ready too, since poll reports them unasked. Zero milliseconds only
// looks.
static bool Ready(int descriptor, short what, int milliseconds) {
  pollfd wanted{descriptor, what, 0};
  return poll(&wanted, 1, milliseconds) > 0;
}

TcpSocket::TcpSocket() = default;
TcpSocket::TcpSocket(int descriptor) : mDescriptor(descriptor) { Opened(); }
TcpSocket::~TcpSocket() { Close(); }

void TcpSocket::Opened() {
  const int on = 1;
  // Small messages leave at once instead of waiting to be joined with later ones.
  setsockopt(mDescriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  mConnected = true;
}

void TcpSocket::Close() {
  if (mDescriptor >= 0) close(std::exchange(mDescriptor, -1));
  mConnected = false;
  // Drops this socket's share only; a thread that is still resolving holds its own.
  mLookup.reset();
}

// The reason is taken by value because Close drops the Lookup that it may come from.
bool TcpSocket::Fail(std::string reason) {
  Close();
  mError = std::move(reason);
  return false;
}

void TcpSocket::Connect(const std::string& host, int port) {
  Close();
  mError.clear();
  mLookup = std::make_shared<Lookup>();
  mLookup->Resolve(host, port, AI_NUMERICHOST);  // a literal address needs no thread
  if (mLookup->error == 0) return;
  // The failed attempt is already marked done, and Connecting would report its error; the thread
  // gets a fresh one.
  mLookup = std::make_shared<Lookup>();
  std::thread([lookup = mLookup, host, port] { lookup->Resolve(host, port, AI_ADDRCONFIG); }).detach();
}

bool TcpSocket::Connecting() {
  if (!mLookup) return false;
  if (!mLookup->done) return true;
  if (mLookup->error) return Fail(gai_strerror(mLookup->error));
  if (mDescriptor < 0) mDescriptor = mLookup->TryNext();
  if (mDescriptor < 0) return Fail(mLookup->reason);
  // A refused connection also ends the wait here; SO_ERROR below tells it from a successful one.
  if (!Ready(mDescriptor, POLLOUT, 0)) return true;
  int error = 0;
  socklen_t size = sizeof error;
  getsockopt(mDescriptor, SOL_SOCKET, SO_ERROR, &error, &size);
  if (error) {
    mLookup->reason = std::strerror(error);
    close(std::exchange(mDescriptor, -1));
    // Still connecting: the next call takes the next address, or fails with this reason when there
    // is none.
    return true;
  }
  mLookup.reset();
  Opened();
  return false;
}

bool TcpSocket::Readable() const { return mConnected && Ready(mDescriptor, POLLIN, 0); }

int TcpSocket::Receive(std::span<uint8_t> into) {
  const ssize_t got = recv(mDescriptor, into.data(), into.size(), MSG_DONTWAIT);
  if (got < 0) mError = std::strerror(errno);
  return int(got);
}

bool TcpSocket::Send(std::string_view bytes, float timeout) {
  using Clock = std::chrono::steady_clock;
  const auto end = Clock::now() + std::chrono::duration<float>(timeout);
  while (true) {
    bytes.remove_prefix(SendSome(bytes));
    // Must come before the wait: after a failure the descriptor is -1, which poll ignores, so it
    // would sleep for all the time left.
    if (!mConnected) return false;
    if (bytes.empty()) return true;
    const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - Clock::now()).count();
    if (left <= 0 || !Ready(mDescriptor, POLLOUT, int(left))) return Fail("the peer takes no data");
  }
}

size_t TcpSocket::SendSome(std::string_view bytes) {
  // MSG_NOSIGNAL turns writing to a closed connection into an error; otherwise SIGPIPE could end
  // the process.
  const ssize_t sent = send(mDescriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
  // A full buffer or an interruption is no failure: it counts as 0 bytes, and the socket stays
  // open.
  if (sent < 0 && errno != EAGAIN && errno != EINTR) Fail(std::strerror(errno));
  return size_t(std::max<ssize_t>(sent, 0));
}

TcpListener::TcpListener(int port) : mDescriptor(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
  const int on = 1;
  setsockopt(mDescriptor, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  auto* any = reinterpret_cast<sockaddr*>(&address);
  socklen_t size = sizeof address;
  if (bind(mDescriptor, any, size) != 0 || listen(mDescriptor, 16) != 0 || getsockname(mDescriptor, any, &size) != 0) {
    // Kept before close, which may change errno. The destructor does not run when a constructor
    // throws, hence the close here.
    const std::string reason = std::strerror(errno);
    close(mDescriptor);
    throw std::runtime_error(fmt::format("Port {} cannot be opened: {}", port, reason));
  }
  // getsockname has filled in the real port, which matters when 0 was asked for.
  mPort = ntohs(address.sin_port);
}

TcpListener::~TcpListener() { close(mDescriptor); }

std::unique_ptr<TcpSocket> TcpListener::Accept() {
  const int descriptor = accept4(mDescriptor, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
  return descriptor < 0 ? nullptr : std::make_unique<TcpSocket>(descriptor);
}

}  // namespace engine
