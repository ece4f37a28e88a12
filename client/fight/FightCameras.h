#pragma once

namespace client {

class FightAction;

/// The virtual cameras of actions: rows of the table "FightCameraEx", bound to the fighters.
namespace FightCameras {

void PlayCam(FightAction& action, int id);
/// The usual camera shows again if that one still does, or is about to.
void LeaveCam(int id);
/// The attacker turns to the next targets, and so does the camera that shows.
void OnRefreshBindCameraTargets(FightAction& action);

}  // namespace FightCameras
}  // namespace client
