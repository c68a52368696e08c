/*
 * Copies the tuning values of the home camera from a JSON file into static members, which
 * HomeCameraHandler reads right afterwards.
 */
#include "features/home/camera/home_config.h"

#include "battle/setup/files/json_reader.h"

namespace features {

void HomeConfig::Init() {
  const std::optional<battle::BattleFile> file = battle::BattleFile::Find("-HomeConfig");
  // Without the file the members keep the values they have, at first the defaults of the header.
  if (!file) return;
  const battle::JsonReader json(*file);
  MinCameraDistance = json["MinCameraDistance"].Float();
  MaxCameraDistance = json["MaxCameraDistance"].Float();
  CameraSpringDistance = json["CameraSpringDistance"].Float();
  DefaultCameraDistance = json["DefaultCameraDistance"].Float();
  InitCameraPitch = json["InitCameraPitch"].Float();
  const battle::JsonReader target = json["InitCameraTargetPosition"];
  InitCameraTargetPosition = {target["x"].Float(), target["y"].Float(), target["z"].Float()};
}

}  // namespace features
