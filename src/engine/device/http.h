// A web request that never waits: start it, ask Poll() once a frame, read the answer. Destroying the request ends the
// transfer, so a late answer reaches nobody.
//
//   HttpGet request(url);
//   co_await Until([&] { return request.Poll(); });
//   if (request.Error().empty()) Use(request.Body());
#pragma once
#include <memory>
#include <string>

namespace engine {

class HttpGet {
 public:
  // Only http and https, redirections included. An answer longer than `limit` bytes is an error. There is no
  // time-out: callers give up when they want. Never fails here: a bad address shows as Error() like all else.
  explicit HttpGet(const std::string& url, size_t limit = 64 << 20);
  ~HttpGet();
  HttpGet(const HttpGet&) = delete;

  // Moves the transfer on; true once it is over.
  bool Poll();
  // Empty when all went well. A status other than 2xx is an error.
  const std::string& Error() const;
  const std::string& Body() const;  // grows while it arrives: its size is the progress

 private:
  struct Transfer;
  std::unique_ptr<Transfer> mTransfer;
};

}  // namespace engine
