/*
 * Runs one effect from its table record: loads the template, places an instance, plays it and
 * takes it away. Time is driven through the member pointer Update, which moves from Wait to Run to
 * DelayDestroy and is null at the end, so a caller has to check it first. Loading goes on beside
 * this clock, so the object may still be missing in any of these states and methods test for it.
 * Enable going false ends the countdowns and makes a late Show discard its instance.
 */
#include "client/render/Effect.h"

#include <cmath>
#include <limits>
#include <string>
#include <utility>

#include "client/core/Game.h"
#include "client/core/GameLayer.h"
#include "client/core/Logger.h"
#include "client/render/EffectDelay.h"
#include "client/tables/Table.h"
#include "engine/animate/Animator.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/TrailRenderer.h"
#include "engine/run/Clock.h"

namespace client {

using GAMELAYER::EffectLayers;

Effect::Effect(int effectId, GetMountDelegate getMount, glm::vec3 dir, std::optional<glm::vec3> pos, float speed,
               float scale)
    : mRecord(Table::Effect.Get(effectId)),
      GetMount(std::move(getMount)),
      mDirection(dir),
      mPosition(pos),
      mSpeed(speed > 0 && std::isfinite(speed) ? speed : 1) {
    // Without a record nothing is loaded and Update is not pointed at a state here.
    if (!mRecord) return;
    GUID = GenerateNextId();
    Enable = true;
    // Times from the table shrink with speed: a delay of 3 at speed 2 lasts 1.5. LoopTime below is
    // taken as it is.
    Delay = mRecord->DelayDisplayTime / mSpeed;
    // A duration of 0 means endless. Taking a frame's time from the largest float changes nothing
    // after rounding, so Run does not reach its end.
    Duration = mRecord->Duration == 0 ? std::numeric_limits<float>::max() : mRecord->Duration / mSpeed;
    DelayDestroyTime = mRecord->LoopTime;
    Update = Delay > 0 ? &Effect::Wait : &Effect::Run;
    // Started last, because Show relies on the record, the delay and Enable.
    mLoad = LoadTicket(mRecord->Path, [this, scale](const auto& asset) { Show(asset, scale); });
}

void Effect::Show(const std::shared_ptr<engine::Asset>& asset, float scale) {
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    if (!source) return engine::LogError("Effect resObj is null ; bundle:" + mRecord->Path);
    if (mRecord->Follow != 0 && GetMount) {
        mparent = GetMount(mRecord->MountPoint);
        // A mounted effect stands at the record's offset from its mount, so a position given
        // earlier is dropped.
        mPosition.reset();
    } else {
        mparent = Game::Instance->EffectRoot;
    }
    if (!mparent) {
        Logger::Error("Error : Effect Create the mount is null.EffectPath = {0}, mountId = {1}", mRecord->Path,
                      mRecord->MountPoint);
        Enable = false;
        return;
    }
    // Components of the template may end effects, this one too, while they are made.
    const auto alive = weak_from_this().lock();
    const auto instance = engine::Instantiate(source->Root(), mparent);
    // If Destroy ran during Instantiate, mGameObject was still empty and it could not remove the
    // instance, so that is done here.
    if (!Enable) return engine::DestroyNow(instance);
    mGameObject = instance;
    Place(scale);
    mParts = EffectParts(*mGameObject);
    // With delay left, the parts are held still until Wait calls Reset. If the delay ran out
    // during loading, Wait's own Reset found no object, and playing starts here.
    if (Delay > 0)
        Stop();
    else
        Reset();
}

void Effect::Place(float scale) {
    const bool isMounted = mRecord->Follow != 0 && GetMount;
    if (mPosition)
        mGameObject->SetPosition(*mPosition);
    else
        mGameObject->SetLocalPosition({mRecord->X, mRecord->Y, mRecord->Z});
    mGameObject->SetLocalRotation(isMounted
                                      ? engine::FromEuler({mRecord->RotationX, mRecord->RotationY, mRecord->RotationZ})
                                      : engine::LookRotation(mDirection));
    // Keeps the author's size, also below a scaled parent.
    const glm::vec3 around = mparent->Scale();
    const bool isFlat = around.x == 0 || around.y == 0 || around.z == 0;
    // Under a parent scaled (2, 2, 4) the local scale becomes (0.5, 0.5, 0.25). A parent with a 0
    // on some axis would divide by zero, so 1 is used. Records with IsZoom take the given scale
    // and follow the parent's.
    mGameObject->SetLocalScale(mRecord->IsZoom != 0 ? glm::vec3(scale) : isFlat ? glm::vec3(1) : 1.0f / around);
}

void Effect::Reset() {
    if (!mGameObject) return;
    mParts.SetSpeed(mSpeed);
    ForEachLiving(mParts.mParticleSystems, [](engine::ParticleSystem& system) { system.Play(false); });
    ForEachLiving(mParts.mTrailRenderers, [](engine::TrailRenderer& trail) { trail.SetEnabled(true); });
    ForEachLiving(mParts.mAnimator, [](engine::Animator& animator) {
        animator.SetController(animator.Controller());
        animator.SetEnabled(true);
    });
    ForEachLiving(mParts.mDelays, [this](EffectDelay& delay) { delay.Reset(mSpeed); });
}

// The counterpart of Reset: it clears what particles and trails have already drawn, so that
// nothing stays visible during the delay.
void Effect::Stop() {
    ForEachLiving(mParts.mParticleSystems, [](engine::ParticleSystem& system) {
        system.Clear(false);
        system.Stop(false);
    });
    ForEachLiving(mParts.mTrailRenderers, [](engine::TrailRenderer& trail) {
        trail.Clear();
        trail.SetEnabled(false);
    });
    ForEachLiving(mParts.mAnimator, [](engine::Animator& animator) { animator.SetEnabled(false); });
    ForEachLiving(mParts.mDelays, [](EffectDelay& delay) { delay.Stop(); });
}

// Without immediateStop an existing object is handed to DelayDestroy and lives on for
// DelayDestroyTime. If there is no object yet, the effect ends at once either way.
void Effect::Destroy(bool immediateStop) {
    if (mGameObject && !immediateStop) {
        Update = &Effect::DelayDestroy;
        return;
    }
    Enable = false;
    if (mGameObject) {
        Stop();
        mGameObject->SetActive(false);
        // The member is emptied before the object is destroyed, so a call that comes in meanwhile
        // finds none.
        engine::Destroy(std::exchange(mGameObject, nullptr));
    }
    mLoad = {};
}

void Effect::Wait() {
    if (!Enable) return;
    // The test comes before the subtraction, so the change happens one call after the time falls
    // below 0: a delay of 0.1 with frames of 0.06 goes to 0.04, then -0.02, and the third call
    // starts the effect. Run and DelayDestroy count in the same way.
    if (Delay < 0) {
        Update = &Effect::Run;
        Reset();
    } else {
        Delay -= engine::Time().delta;
    }
}

void Effect::Run() {
    if (!Enable) return;
    if (Duration < 0)
        Update = &Effect::DelayDestroy;
    else
        Duration -= engine::Time().delta;
}

void Effect::DelayDestroy() {
    if (!Enable) return;
    if (DelayDestroyTime < 0) {
        // Cleared first, as this state is over once Destroy(true) has run.
        Update = nullptr;
        Destroy(true);
    } else {
        DelayDestroyTime -= engine::Time().delta;
    }
}

// Refuses NaN and infinity with a logged error; the callers then leave the effect as it was.
bool Effect::IsUsable(glm::vec3 value) {
    if (engine::IsFinite(value)) return true;
    Logger::Error("An effect cannot stand at, or be as large as ({0}, {1}, {2})", value.x, value.y, value.z);
    return false;
}

void Effect::ChangePostion(glm::vec3 pos) {
    if (!IsUsable(pos)) return;
    // Remembered even before the object exists, so that Place can use it once loading is done.
    mPosition = pos;
    if (mGameObject) mGameObject->SetPosition(pos);
}

void Effect::ChangeEffectOrientation(engine::Ref<engine::Node> target) {
    mGameObject->SetRotation(engine::LookRotation(target->Position() - mGameObject->Position()));
}

void Effect::ChangeEffectScale(float scale, bool needShape) {
    if (!mGameObject) throw engine::MissingReference();
    if (!IsUsable(glm::vec3(scale))) return;
    mParts.Stretch(scale, needShape);
}

void Effect::ChangeParent(GetMountDelegate getMount) {
    if (!getMount || !mRecord) return;
    // Stored before the object is checked, so an effect that is still loading gets its mount from
    // the new source in Show.
    GetMount = std::move(getMount);
    if (!mGameObject || mRecord->Follow == 0) return;
    const int mountId = mRecord->MountPoint;
    if (const auto mount = GetMount(mountId)) {
        mparent = mount;
        // Keeping the local pose leaves the effect at the same offset from the new mount. If no
        // mount is found, it stays under its old parent.
        mGameObject->SetParent(mount, engine::Keep::LocalPose);
    } else if (const auto row = Table::AttachPoint.Get(mountId)) {
        Logger::Error("Error : effect ChangeParent mountPoint = null effectName = {0}, path = {1}", mGameObject->Name(),
                      row->Path);
    } else {
        Logger::Error("Error : effect ChangeParent mountId = {0},  effectName = {1}, attachPointRecord = null ",
                      mountId, mGameObject->Name());
    }
}

void Effect::SetEffectVisible(bool isShow) {
    if (!mGameObject) return;
    for (const auto& child : mGameObject->Children()) {
        if (isShow) {
            const auto layer = std::ranges::find(EffectLayers, child->Tag());
            // A tag that names no effect layer puts the child and what is below it on layer 0.
            child->SetLayerBelow(layer == EffectLayers.end() ? 0 : GAMELAYER::Number(*layer));
        } else {
            // The tag remembers where it was.
            const auto layer = std::ranges::find(EffectLayers, child->Layer(), GAMELAYER::Number);
            child->SetTag(std::string(layer == EffectLayers.end() ? GAMELAYER::Effect : *layer));
            child->SetLayerBelow(GAMELAYER::Number(GAMELAYER::InvisibleObj));
        }
    }
}

// Gives the place of the object's layer in EffectLayers, counted from 1, so the third layer gives
// 3. If the layer is not listed, the tag left by SetEffectVisible is tried, and a match also moves
// the object back to that layer. With neither, the result is 1.
int Effect::LayerToQuality(engine::Node& obj) {
    auto layer = std::ranges::find(EffectLayers, obj.Layer(), GAMELAYER::Number);
    if (layer == EffectLayers.end()) {
        layer = std::ranges::find(EffectLayers, obj.Tag());
        if (layer == EffectLayers.end()) return 1;
        obj.SetLayerBelow(GAMELAYER::Number(*layer));
    }
    return static_cast<int>(layer - EffectLayers.begin()) + 1;
}

}  // namespace client
