/*
 * Turns a character's eyes, head and body towards a camera and makes it blink at random intervals.
 * CalculateLookat works out the weights and sets IKON, and OnAnimatorIK passes them to the
 * animator while IKON is on. Blinks come from the timer in CalculateBlink or from the head
 * starting to turn away; both go through Blink, which closes the eyes and starts the routine that
 * opens them.
 */
#include "client/objects/LookAtController.h"

#include <cmath>

#include "client/camera/ModelCamera.h"
#include "client/core/Random.h"
#include "client/ui/UIRootLua.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

constexpr int ClosedEyes = 200, OpenFace = 20;
constexpr int MouthLayer = 3;
constexpr float HeadWeight = 0.85f, BodyWeight = 0.15f, AllWeight = 0.6f;
/// The eyes follow until the camera is nearly above or below them.
constexpr float EyeLimit = 0.98f;

}  // namespace

void LookAtController::OnStart() {
    animator = GetNode().Get<engine::Animator>();
    if (ModelCamera::Instance && ModelCamera::Instance->GetCamara() && UIRootLua::Instance)
        cameraTrans = UIRootLua::Instance->GetUICamara()->GetNode();
    headTrans = FindTransInChild(GetNode(), "Head");
    chestTrans = FindTransInChild(GetNode(), "Center");
}

engine::Ref<engine::Node> LookAtController::FindTransInChild(engine::Node& root, std::string_view name) {
    if (root.Name().find(name) != std::string::npos) return root;
    for (const auto& child : root.Children())
        if (const auto found = FindTransInChild(*child, name)) return found;
    return nullptr;
}

void LookAtController::CalculateLookat() {
    IKON = false;
    if (!headTrans || !chestTrans || !cameraTrans) return;
    const float delta = engine::Time().delta;
    const glm::vec3 view = cameraTrans->Forward();

    weightEye = glm::cross(headTrans->Up(), view).y;
    const bool isInSight = std::abs(weightEye) < EyeLimit;
    // Progress moves only until it reaches its end: at the default speed of 4 a full fade takes a
    // quarter of a second. Once it is fully in, the weight computed above is used unchanged.
    if (isInSight ? smootherEye < 1 : smootherEye > 0) {
        smootherEye += (isInSight ? delta : -delta) * speedEye;
        weightEye = engine::Lerp(0.0f, weightEye, smootherEye);
    } else if (!isInSight) {
        weightEye = 0;
    }

    // With unit vectors and a limit of 0.5, the chest must point within 60 degrees of straight
    // against the camera's view.
    const bool isFacing = glm::dot(chestTrans->Forward(), view) < -limit;
    // Stays on after the chest has turned away until the head's progress is back to 0, so that the
    // weights fade out instead of jumping.
    IKON = isFacing || smootherHead > 0;
    if (isFacing ? smootherHead >= 1 : smootherHead <= 0) return;
    smootherHead += (isFacing ? delta : -delta) * speedHead;
    weightHead = engine::Lerp(0.0f, HeadWeight, smootherHead);
    weightBody = engine::Lerp(0.0f, BodyWeight, smootherHead);
    // The eyes blink when the head begins to turn away.
    if (!isFacing && smootherHead > 0.95f && Blink()) time = 0;
}

void LookAtController::CalculateBlink() {
    if (blinktime == -1) blinktime = static_cast<float>(MyRandom::Random(3, 8));
    if (time < blinktime) {
        time += engine::Time().delta;
        return;
    }
    time = 0;
    blinktime = -1;
    Blink();
}

bool LookAtController::Blink() {
    // Refusing while the eyes are closed keeps a second opening routine from starting beside the
    // first.
    if (!animator || animator->Integer("facetype") == ClosedEyes) return false;
    animator->SetInteger("facetype", ClosedEyes);
    engine::Start(this, OpenEyes());
    return true;
}

engine::Routine LookAtController::OpenEyes() {
    co_await engine::Seconds(1);
    if (animator) animator->SetInteger("facetype", OpenFace);
}

std::string LookAtController::GetClipName() const {
    const auto clip = animator ? animator->CurrentClip(MouthLayer) : nullptr;
    // Without an underscore rfind gives npos, and npos + 1 wraps to 0, so the whole name is
    // returned.
    return clip ? clip->name.substr(clip->name.rfind('_') + 1) : std::string();
}

void LookAtController::OnAnimatorIK(int) {
    if (!IKON || !animator || !cameraTrans) return;
    animator->SetReal("Blend", weightEye);
    animator->SetLookAtWeight(AllWeight, weightBody, weightHead);
    animator->SetLookAtPosition(cameraTrans->Position() + glm::vec3(0, 0, -1000));
}

}  // namespace client
