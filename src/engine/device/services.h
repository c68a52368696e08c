// What the game asks of the device and tells the services around it. Each service is one small interface with a
// stand-in that works on any desktop and keeps what it was told, so that the game runs complete and tests can look.
// A build for a store replaces the stand-ins before App::Run().
#pragma once
#include <deque>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/maths.h"

namespace engine {

struct Device {
  static std::string Id();  // random, made at the first start and kept in the settings
  static std::string Name();
  static std::string Model();
  static std::string Platform();  // "Linux", "Android"
  static std::string System();    // the operating system with its version
  static int Memory();            // megabytes

  enum class Network { None, Local, Carrier };  // Carrier: paid by volume
  static Network Reachability();

  // Opens a page in the user's browser. False for anything but http and https.
  static bool OpenAddress(const std::string& address);
  // Shows a text in the system's own message box until it is closed. Without a display nothing happens.
  static void ShowMessage(const std::string& text);
  // The share of the screen that notches, round corners and the system's own gestures take at each edge: left, bottom,
  // right, top. SDL does not know it: a build for phones sets `safeMargins`, and without that the whole screen is free.
  static Vec4 SafeMargins() { return safeMargins ? safeMargins() : Vec4(0); }

  // All are replaceable: headless runs show no boxes, tests choose their network.
  static inline std::function<bool(const std::string& address)> openAddress;
  static inline std::function<Network()> reachability;
  static inline std::function<void(const std::string& text)> showMessage;
  static inline std::function<Vec4()> safeMargins;
};

struct Notification {
  int id;
  std::string title, text;
  int64_t delay;  // seconds from now; once
};
class Notifications {
 public:
  virtual ~Notifications() = default;
  virtual void Schedule(Notification notification) = 0;
  virtual void CancelAll() = 0;
};
class KeptNotifications : public Notifications {
 public:
  void Schedule(Notification notification) override { scheduled.push_back(std::move(notification)); }
  void CancelAll() override { scheduled.clear(); }
  std::vector<Notification> scheduled;
};

class PushService {
 public:
  virtual ~PushService() = default;
  virtual void Register() {}
  virtual std::string Token() { return {}; }  // empty: this device gets no pushes
};

// Reports that nobody answers: analytics, crash and user records, advertising events.
struct Report {
  std::string kind;
  std::vector<std::pair<std::string, std::string>> fields;  // in the order of the service's record
};
class Reports {
 public:
  virtual ~Reports() = default;
  virtual void Send(Report report) = 0;
};
class KeptReports : public Reports {
 public:
  static constexpr size_t Limit = 1000;  // the oldest go first
  void Send(Report report) override;
  std::deque<Report> sent;
};

// Logs players in by an account of the publisher. It answers in later frames, with a message name and its data.
class PublisherLogin {
 public:
  virtual ~PublisherLogin() = default;
  virtual void Initialise() = 0;  // answers "OnInitSuc" or "OnInitFailed"
  virtual void Show() = 0;        // answers "OnLoginSuc" with {"PUID", "srcUID"}, or "OnLoginFailed"
  Event<const std::string&, const std::string&> answered;
};
// Accepts everybody as `account`.
class LocalLogin : public PublisherLogin, public Referable {
 public:
  LocalLogin();
  void Initialise() override;
  void Show() override;
  std::string account = "local";

 private:
  void Answer();
  std::vector<std::pair<std::string, std::string>> mAnswers;  // for the next frame
};

struct Services {
  static inline std::unique_ptr<Notifications> notifications = std::make_unique<KeptNotifications>();
  static inline std::unique_ptr<PushService> push = std::make_unique<PushService>();
  static inline std::unique_ptr<Reports> analytics = std::make_unique<KeptReports>();
  static inline std::unique_ptr<Reports> records = std::make_unique<KeptReports>();  // crashes and user logs
  static inline std::unique_ptr<Reports> advertising = std::make_unique<KeptReports>();
  static inline std::unique_ptr<PublisherLogin> login = std::make_unique<LocalLogin>();
};

}  // namespace engine
