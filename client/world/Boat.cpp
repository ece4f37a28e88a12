/*
 * Places a node on a stored sea route between two cities of a globe. The line comes either from
 * OnStart, which loads it by LineName, or from PutOn. After that OnFrame turns the progress into a
 * position whenever its value has changed. OnFrame and LookAt can both turn the globe to the boat,
 * and both do nothing without a usable line.
 */
#include "client/world/Boat.h"

#include "client/core/Logger.h"
#include "client/resources/MBundleManager.h"
#include "client/tracks/BezierData.h"
#include "client/tracks/TrackManager.h"
#include "client/world/WorldMapSphereControl.h"
#include "engine/base/Files.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"

namespace client {
namespace {

/// Reads the file itself, in scenes that authors open by themselves: these have no bundles.
std::shared_ptr<const BezierData> LoadFile(const std::string& name) {
    const auto file = engine::PathBelow(engine::AppFolders().application,
                                        std::filesystem::path("Res") / TrackManager::bezierDataPath / (name + ".txt"));
    const auto text = file ? engine::ReadFile(*file) : std::nullopt;
    if (text) return BezierData::Read(*text, file->string());
    Logger::Error("航海线路obj不存在" + name);
    return nullptr;
}

std::shared_ptr<const BezierData> Load(const std::string& name) {
    if (!MBundleManager::Instace) return LoadFile(name);
    return BezierData::Load(TrackManager::bezierDataPath + name + ".txt", [&](const engine::Asset* asset) {
        Logger::Error((asset ? "航海线路asset不存在" : "航海线路obj不存在") + name);
    });
}

}  // namespace

void Boat::OnStart() {
    // A line that PutOn has set before the start is kept.
    if (mLine || LineName.empty()) return;
    const auto route = Load(LineName);
    if (route && mOrigin && mTarget) mLine.emplace(LineName, route, mOrigin->Position(), mTarget->Position());
}

void Boat::PutOn(LineSailing line, engine::Ref<engine::Node> origin, engine::Ref<engine::Node> target) {
    mLine = std::move(line);
    mOrigin = origin;
    mTarget = target;
    // NAN differs from every number, so the next frame places the boat even if the progress is the
    // same.
    mPlacedAt = NAN;
}

void Boat::OnFrame() {
    if (!mLine || !*mLine || !mOrigin) return;
    if (std::exchange(mPlacedAt, progress) != progress) {
        engine::Node& node = GetNode();
        node.SetLocalPosition(mLine->At(progress));
        // Keeps only the direction from the world's origin and lifts the boat to the height of the
        // origin city, as the scaled route need not follow the sphere.
        node.SetPosition(engine::Normalized(node.Position()) * glm::length(mOrigin->Position()));
    }
    // The request is used up even when there is no globe to turn; without a line the return above
    // lets it wait.
    if (std::exchange(NeedMove, false) && WorldMapSphereControl::Instance)
        WorldMapSphereControl::Instance->SetDirection(GetNode().LocalPosition());
}

void Boat::LookAt() const {
    if (mLine && *mLine && mOrigin && mTarget && WorldMapSphereControl::Instance)
        WorldMapSphereControl::Instance->SetDirection(mLine->At(progress));
}

}  // namespace client
