#include "client/world/Boat.h"

#include "client/core/Logger.h"
#include "client/resources/LoadTicket.h"
#include "client/tracks/BezierData.h"
#include "client/tracks/TrackManager.h"
#include "client/world/WorldMapSphereControl.h"
#include "engine/asset/AssetKinds.h"
#include "engine/base/Files.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"

namespace client {
namespace {

/// Scenes that authors open by themselves have no bundles: there the file itself is read.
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
    std::shared_ptr<const BezierData> route;
    LoadTicket::Now(TrackManager::bezierDataPath + name + ".txt", [&](const std::shared_ptr<engine::Asset>& asset) {
        if (!asset) return Logger::Error("航海线路obj不存在" + name);
        const auto text = std::dynamic_pointer_cast<engine::TextAsset>(asset);
        if (!text) return Logger::Error("航海线路asset不存在" + name);
        route = BezierData::Read(text->Text(), name);
    });
    return route;
}

}  // namespace

void Boat::OnStart() {
    if (mLine || LineName.empty()) return;
    const auto route = Load(LineName);
    if (route && mOrigin && mTarget) mLine.emplace(LineName, route, mOrigin->Position(), mTarget->Position());
}

void Boat::PutOn(LineSailing line, engine::Ref<engine::Node> origin, engine::Ref<engine::Node> target) {
    mLine = std::move(line);
    mOrigin = origin;
    mTarget = target;
    mPlacedAt = -1;
}

void Boat::OnFrame() {
    if (!mLine || !*mLine || !mOrigin) return;
    if (std::exchange(mPlacedAt, progress) != progress) {
        engine::Node& node = GetNode();
        node.SetLocalPosition(mLine->At(progress));
        node.SetPosition(engine::Normalized(node.Position()) * glm::length(mOrigin->Position()));
    }
    if (std::exchange(NeedMove, false) && WorldMapSphereControl::Instance)
        WorldMapSphereControl::Instance->SetDirection(GetNode().LocalPosition());
}

void Boat::LookAt() const {
    if (mLine && *mLine && mOrigin && mTarget && WorldMapSphereControl::Instance)
        WorldMapSphereControl::Instance->SetDirection(mLine->At(progress));
}

}  // namespace client
