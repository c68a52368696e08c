// The title screen: from the first picture to the game. It starts the services of the whole program, then runs one
// phase after the other (StartLanding); each of them deals with its own failures and ends only when the game may go on.
//
//   version_check.h, patch.h    may this version run, what must be downloaded
//   announcements.h             news
//   servers.h, server_views.h   the game servers, and which one
//   login.h                     who plays, and the way into the game
//
// A restart of the game comes back here.
#pragma once
#include <array>
#include <boost/describe/enum.hpp>
#include <string>

#include "engine/scene/component.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/play_tween.h"
#include "ui/boxes/workable.h"

namespace app {

BOOST_DEFINE_ENUM_CLASS(EGateWay, PRIMARY, REGIONAL, GATE_110, REGIONAL_TEST)

class Landing : public engine::Component {
 public:
  // What every request to the gateway carries.
  static inline std::string GATEWAY_URL;
  static inline int SERVER_GROUP_NUM = 0;
  static inline int CHANNEL_ID_NUM = 0;  // the shop that the game came from; known once the publisher's SDK is there
  static inline std::string SDK_CHANNEL_ID;
  static constexpr const char* PUBLISHER_SDK = "ORV";
  static inline std::string ANALYTICS_APP_ID;

  // The address of another gateway than the scene's. Set it before the first landing.
  static inline std::string gatewayAddress;

  // The scene's settings.
  int FIELD(serverGroup, 0);  // 110, 119 and 120 are open to players; 0: for tests
  EGateWay FIELD(gateway, EGateWay::PRIMARY);
  std::array<std::string, 4> FIELD(gateways);  // addresses, in the order of EGateWay
  // True: the publisher's login replaces the account form. The stored setting "USE_PUBLISHER_LOGIN" (0, 1) overrides
  // it.
  bool FIELD(usePublisherLogin, false);
  std::string FIELD(analyticsAppId);  // 32 hexadecimal digits

  PART(engine::PlayTween, playTween);    // the title's arrival, groups 100 and 101
  PART(engine::Object, goContinue);      // "tap to start"
  PART(engine::Button, buttonContinue);  // the whole screen
  PART(engine::ProgressBar, slider);     // progress of loading the tables
  PART(engine::Label, version);
  PART(ui::Workable, workable);  // while the player logs in

  // Changes to the title scene. If its files are damaged, the player gets a message instead.
  static engine::Routine<> Enter();

  engine::Routine<> WaitForTap();  // shows the prompt, and ends on a tap anywhere

  // Raised at the start of each landing. The rooms above reset what an earlier game has left: battles, promotions.
  static inline engine::Event<> started;

  void Started() override;

 private:
  void InitPublisherSDK();
  void UpdateGateway();
  void StartPlayTitleAnimation();
  engine::Routine<> Land();
  engine::Routine<> StartLanding();
  engine::Routine<> LandingStartLoadCsv();

  static inline bool IsInitPublisherSDK = false;
};

}  // namespace app
