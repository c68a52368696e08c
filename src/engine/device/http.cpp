/*
 * Runs one web request on a curl multi handle that holds nothing else. The constructor hands the
 * request to curl, each Poll() does the work that is ready, and the message of its end becomes the
 * error text, empty on success. Curl writes into Transfer through a raw pointer, so that object
 * must keep its address until then.
 */
#include "engine/device/http.h"

#include <curl/curl.h>
#include <fmt/format.h>

namespace engine {

struct HttpGet::Transfer {
  CURLM* multi = nullptr;
  CURL* easy = nullptr;
  size_t limit = 0;
  bool done = false;
  std::string body, error;

  void End(std::string reason) {
    done = true;
    error = std::move(reason);
  }
  // Curl fixes the second argument at 1, so the third is the byte count. A chunk is taken whole or
  // not at all: with a limit of 10 and 8 bytes held, 2 more fit, while 3 are refused.
  static size_t Write(char* data, size_t, size_t size, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    if (transfer.body.size() + size > transfer.limit) return 0;  // ends the transfer with an error
    transfer.body.append(data, size);
    return size;
  }
  ~Transfer() {
    // Curl wants the easy handle taken out before either handle is freed.
    if (multi && easy) curl_multi_remove_handle(multi, easy);
    curl_easy_cleanup(easy);
    curl_multi_cleanup(multi);
  }
};

HttpGet::HttpGet(const std::string& url, size_t limit) : mTransfer(std::make_unique<Transfer>()) {
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  Transfer& transfer = *mTransfer;
  transfer.limit = limit;
  transfer.multi = ready == CURLE_OK ? curl_multi_init() : nullptr;
  transfer.easy = transfer.multi ? curl_easy_init() : nullptr;
  if (!transfer.easy) {
    // Poll() now returns before it touches the null handles.
    transfer.End("the web client cannot start");
    return;
  }
  CURL* easy = transfer.easy;
  curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
  curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
  curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
  curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);  // else dropping a request waits until its name is looked up
  // A proxy elsewhere can't reach this machine. CURLOPT_NOPROXY would replace the user's own list of exceptions.
  if (url.starts_with("http://127.0.0.1:")) curl_easy_setopt(easy, CURLOPT_PROXY, "");
  curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Transfer::Write);
  curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer);
  curl_multi_add_handle(transfer.multi, easy);
}

HttpGet::~HttpGet() = default;

bool HttpGet::Poll() {
  Transfer& transfer = *mTransfer;
  if (transfer.done) return true;
  int running = 0, left = 0;
  curl_multi_perform(transfer.multi, &running);
  const CURLMsg* message = curl_multi_info_read(transfer.multi, &left);
  if (!message || message->msg != CURLMSG_DONE) return false;
  long status = 0;
  // To curl a 404 is a transfer that went well, so the status needs its own test below.
  curl_easy_getinfo(transfer.easy, CURLINFO_RESPONSE_CODE, &status);
  if (message->data.result == CURLE_WRITE_ERROR)
    transfer.End(fmt::format("more than {} bytes", transfer.limit));
  else if (message->data.result != CURLE_OK)
    transfer.End(curl_easy_strerror(message->data.result));
  else if (status < 200 || status > 299)
    transfer.End(fmt::format("HTTP status {}", status));
  else
    transfer.End({});
  return true;
}

const std::string& HttpGet::Error() const { return mTransfer->error; }
const std::string& HttpGet::Body() const { return mTransfer->body; }

}  // namespace engine
