/*
 * Flies pooled objects, or cubes, from an origin to a target and calls back on landing. The Play
 * methods get their tracks from Begin and then set what their kind of flight needs; OnFixed
 * advances the tracks in workTracks and moves finished ones to freeTracks for reuse. A track has
 * nested nodes: mDirection stands at the origin with z along the way, carrierObj moves inside it,
 * and ShowObj hangs below that once it has arrived. A flight that ends clears isRun, but its track
 * leaves workTracks later, in OnFixed, so callbacks may stop or begin flights.
 */
#include "client/tracks/TrackManager.h"

#include <algorithm>
#include <utility>

#include "client/core/Random.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/resources/LoadTicket.h"
#include "client/scenes/GameLogic.h"
#include "engine/asset/AssetKinds.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/object/World.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/TrailRenderer.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

/// How it gets from its origin to its target.
enum class TrackType { TrackLine, TrackRotate, TrackBezier };

/// Up to half of the range to either side.
float RandomTurn(float range) {
    // For a range of 60, a draw of 0 gives -30, 5000 gives 0 and 7500 gives 15.
    constexpr int Steps = 10'000;
    return range * (static_cast<float>(MyRandom::Random(0, Steps)) / Steps - 0.5f);
}

engine::Ref<engine::Node> NewCube() {
    const auto cube = engine::NewNode("Cube");
    const auto renderer = cube->Add<engine::MeshRenderer>();
    renderer->mesh = engine::Mesh::Cube();
    renderer->SetSharedMaterial(std::make_shared<engine::Material>(engine::Shader::BuiltIn("Lit")));
    return cube;
}

void DestroyShown(engine::Ref<engine::Node> object) {
    if (!object) return;
    ComplexObjectPool::NotifyDestroied(object);
    engine::Destroy(object);
}

}  // namespace

/// The nodes and values of a flight. They are reused for later ones.
struct TrackManager::Flight::Track {
    static constexpr float Never = -1;

    // Fields of each step stand together.
    engine::Ref<engine::Node> carrierObj;
    float progress = 0, mSpeed = 0, mDis = 0;
    /// Up to this progress, a step only moves it along the line.
    float mStraightUntil = Never;
    TrackType tType = TrackType::TrackLine;
    bool isRun = false, isLoop = false;

    engine::Ref<engine::Node> mDirection;
    engine::Ref<engine::Node> ShowObj;
    CallBack mEndFun;
    // Raised by Begin for each flight; a Flight or a pending load with an older number no longer
    // matches.
    unsigned number = 0;

    float mRadius = 0, mFlyDis = 0, mSpeedRotate = 0, turned = 0;
    std::shared_ptr<const BezierData> mBData;

    void UpdateTrack();
    void Circle();
    void End();
};

TrackManager::Flight::Flight(std::shared_ptr<Track> track) : mTrack(track), mNumber(track->number) {}

// The manager keeps tracks for reuse, so a live pointer is not enough: a handle with number 3 is
// over once its track flies as number 4.
bool TrackManager::Flight::IsFlying() const {
    const auto track = mTrack.lock();
    return track && track->isRun && track->number == mNumber;
}

void TrackManager::Flight::Stop() {
    if (IsFlying()) mTrack.lock()->End();
}

void TrackManager::Flight::Track::UpdateTrack() {
    const bool isOver = progress > 1;
    // A loop carries the rest over, 1.05 becoming 0.05; a single flight is set to 1, so that it
    // lands exactly at the end.
    if (isOver) progress = isLoop ? progress - 1 : 1;
    // Routes are scaled by the length of the way: over a distance of 10, the route point (0, 0.5,
    // 1) lies at (0, 5, 10).
    if (tType == TrackType::TrackBezier)
        carrierObj->SetLocalPosition(mBData->GetRealPoint(progress) * mDis);
    else
        carrierObj->SetLocalPosition({0, 0, mDis * progress});
    if (tType == TrackType::TrackRotate && ShowObj) Circle();
    if (!isOver || isLoop) return;
    // Listeners still find the object; they may stop this flight, or begin others.
    isRun = false;
    // Moved out first, so a callback that ends all flights does not destroy the function that is
    // running, and one that throws is not called again.
    if (const CallBack landed = std::exchange(mEndFun, {})) landed();
}

/// Wide in the middle of the way, and on the line at both ends.
void TrackManager::Flight::Track::Circle() {
    turned += mSpeedRotate;
    const float toEnd = std::min(progress, 1 - progress);
    // With mFlyDis 0.25, progress 0.125 gives half the radius, and 0.25 to 0.75 all of it. With
    // mFlyDis 0 the comparison fails, so there is no division by zero.
    const float width = toEnd < mFlyDis ? toEnd / mFlyDis : 1;
    carrierObj->SetLocalRotation(engine::FromAxis(turned, {0, 0, 1}));
    ShowObj->SetLocalPosition({0, mRadius * width, 0});
}

// Leaves the track in workTracks for OnFixed to collect, so it can be called during that loop.
// mStraightUntil must go back to Never: a stopped line would otherwise stay on the straight branch
// up to progress 1, uncollected, and Begin does not reset it for the next flight.
void TrackManager::Flight::Track::End() {
    isRun = false;
    mStraightUntil = Never;
    mEndFun = {};
    DestroyShown(std::exchange(ShowObj, nullptr));
}

// The manager.

void TrackManager::OnCreate() {
    if (Instance) return engine::LogError("TrackManager, 挂多了！！！");
    Instance = this;
    GameLogic::onDestroyed.Add(this, [this] { Clear(); });
}

void TrackManager::OnDestroy() {
    GameLogic::onDestroyed.Remove(this);
}

void TrackManager::OnFixed() {
    // Flights that begin meanwhile move from the next step on.
    const float seconds = engine::Time().delta;
    bool hasLanded = false;
    // The count is taken first, as callbacks may append flights. The reference below is to the
    // track and not to its slot, so it outlasts a reallocation of the vector.
    for (std::size_t i = 0, count = workTracks.size(); i < count; ++i) {
        Track& track = *workTracks[i];
        track.progress += seconds * track.mSpeed;
        if (track.progress <= track.mStraightUntil) {
            track.carrierObj->SetLocalPosition({0, 0, track.mDis * track.progress});
        } else {
            if (track.isRun) track.UpdateTrack();
            hasLanded |= !track.isRun;
        }
    }
    if (!hasLanded) return;
    // Flights begun by callbacks have isRun set and so stay in workTracks.
    const auto landed =
        std::stable_partition(workTracks.begin(), workTracks.end(), [](const auto& track) { return track->isRun; });
    // Here rather than behind its listener, which may throw.
    std::for_each(landed, workTracks.end(), [](const auto& track) { track->End(); });
    std::move(landed, workTracks.end(), std::back_inserter(freeTracks));
    workTracks.erase(landed, workTracks.end());
}

std::shared_ptr<TrackManager::Track> TrackManager::Begin(const TrackBaseParameter& parameter, CallBack endCallBack) {
    std::shared_ptr<Track> track;
    if (freeTracks.empty()) {
        track = std::make_shared<Track>();
        track->mDirection = engine::NewNode("direction", GetNode());
        track->carrierObj = engine::NewNode("carrierObj", track->mDirection);
    } else {
        track = std::move(freeTracks.back());
        freeTracks.pop_back();
    }
    const glm::vec3 way = parameter.mTargetV3 - parameter.mOriginV3;
    track->mSpeed = parameter.mSpeed;
    track->isLoop = parameter.mode == TrackBaseParameter::TrackMode::Loop;
    track->mEndFun = std::move(endCallBack);
    track->tType = TrackType::TrackLine;
    track->isRun = true;
    // Together with isRun this has to be set before RequestObject, whose arrive may run at once
    // and checks both.
    ++track->number;
    track->progress = track->turned = 0;
    track->mDis = glm::length(way);
    track->mDirection->SetPosition(parameter.mOriginV3);
    track->mDirection->SetRotation(engine::LookRotation(way));
    track->carrierObj->SetLocalPosition(glm::vec3(0));
    track->carrierObj->SetLocalRotation(glm::quat(1, 0, 0, 0));
    workTracks.push_back(track);
    RequestObject(track, parameter.mShowResource);
    return track;
}

void TrackManager::RequestObject(const std::shared_ptr<Track>& track, const std::string& resource) {
    // Loading may outlast the flight. An object that comes too late is destroyed; a null one for a
    // live flight becomes a cube.
    const auto arrive = [weak = std::weak_ptr(track), number = track->number](engine::Ref<engine::Node> object) {
        const auto flying = weak.lock();
        if (!flying || !flying->isRun || flying->number != number) return DestroyShown(object);
        const auto shown = object ? object : NewCube();
        shown->SetParent(flying->carrierObj, engine::Keep::LocalPose);
        shown->SetLocalPosition(glm::vec3(0));
        shown->SetLocalRotation(glm::quat(1, 0, 0, 0));
        // Otherwise a trail could stretch from the object's former place to the carrier.
        for (const auto& trail : shown->GetAllBelow<engine::TrailRenderer>(engine::Search::All)) trail->Clear();
        flying->ShowObj = shown;
    };
    if (resource.empty())
        arrive(nullptr);
    else
        ComplexObjectPool::NewObject(resource, arrive);
}

TrackManager::Flight TrackManager::PlayLine(const TrackBaseParameter& parameter, CallBack endCallBack) {
    const auto track = Begin(parameter, std::move(endCallBack));
    // OnFixed can then place the carrier itself; UpdateTrack is reached past 1, to land or to
    // loop.
    track->mStraightUntil = 1;
    return Flight(track);
}

TrackManager::Flight TrackManager::PlayRotate(const TrackBaseParameter& parameter, float radius, float flyDis,
                                              float speedRotate, CallBack endCallBack) {
    const auto track = Begin(parameter, std::move(endCallBack));
    track->tType = TrackType::TrackRotate;
    track->mRadius = radius;
    // In Circle, toEnd is at most 0.5, so with a larger share the full radius would not be
    // reached.
    track->mFlyDis = std::min(flyDis, 0.5f);
    track->mSpeedRotate = speedRotate;
    return Flight(track);
}

TrackManager::Flight TrackManager::PlayBezierWithAngle(const TrackBaseParameter& parameter,
                                                       const std::string& bezierName, float angle,
                                                       CallBack endCallBack) {
    auto route = GetBezierData(bezierDataPath + bezierName);
    return route ? PlayBezierWithAngle(parameter, std::move(route), angle, std::move(endCallBack)) : Flight();
}

TrackManager::Flight TrackManager::PlayBezierWithAngle(const TrackBaseParameter& parameter,
                                                       std::shared_ptr<const BezierData> bData, float angle,
                                                       CallBack endCallBack) {
    const auto track = Begin(parameter, std::move(endCallBack));
    track->tType = TrackType::TrackBezier;
    track->mBData = std::move(bData);
    // Multiplied on the right, the turn is about the frame's own z axis, the line of flight, so
    // points on that line stay where they are.
    track->mDirection->SetRotation(track->mDirection->Rotation() * engine::FromAxis(angle, {0, 0, 1}));
    return Flight(track);
}

// Five flights get the angles a, -a, b, -b and 0; a single one gets 0. With num at 0 or below
// nothing starts and no callback comes.
void TrackManager::PlayBezier(const TrackBaseParameter& parameter, const std::shared_ptr<const BezierData>& bData,
                              int num, float angleRange, CallBack endCallBack) {
    float angle = 0;
    for (int i = 0; i < num; ++i) {
        if (i % 2)
            angle = -angle;
        else
            angle = i + 1 < num ? RandomTurn(angleRange) : 0;
        PlayBezierWithAngle(parameter, bData, angle, i == 0 ? std::move(endCallBack) : CallBack());
    }
}

void TrackManager::PlayBezierWithPath(const TrackBaseParameter& parameter, const std::string& bezierPath, int num,
                                      float angleRange, CallBack endCallBack) {
    if (const auto route = GetBezierData(bezierPath))
        PlayBezier(parameter, route, num, angleRange, std::move(endCallBack));
}

void TrackManager::PlayBezierWithRealPoint(const TrackBaseParameter& parameter, std::vector<glm::vec3> realPoints,
                                           int num, float angleRange, CallBack endCallBack) {
    // An empty list is accepted: its flights stay at the origin and land when their time is over.
    const auto route = std::make_shared<BezierData>(std::move(realPoints));
    PlayBezier(parameter, route, num, angleRange, std::move(endCallBack));
}

void TrackManager::PlayWithTrackPath(glm::vec3 targetV3, glm::vec3 originV3, const std::string& showResource,
                                     const std::string& trackName, CallBack endCallBack) {
    auto known = cacheTrackSaveDataDic.find(trackName);
    // Kept until Clear, so a changed file shows only after that. When Read throws, nothing is
    // stored and the next call tries again.
    if (known == cacheTrackSaveDataDic.end())
        known = cacheTrackSaveDataDic.emplace(trackName, TrackRecord::Read(trackName)).first;
    const TrackRecord& record = known->second;
    const TrackBaseParameter parameter{targetV3, originV3, showResource, record.speed};
    // The first mark that matches decides; a name without one starts nothing.
    if (TrackRecord::Is(trackName, TrackRecord::Line))
        PlayLine(parameter, std::move(endCallBack));
    else if (TrackRecord::Is(trackName, TrackRecord::Rotate))
        PlayRotate(parameter, record.radius, record.flyDis, record.speedRotate, std::move(endCallBack));
    else if (TrackRecord::Is(trackName, TrackRecord::Bezier))
        PlayBezierWithPath(parameter, bezierDataPath + record.bezierTrackName + ".txt", record.num, record.angleRange,
                           std::move(endCallBack));
}

std::shared_ptr<const BezierData> TrackManager::GetBezierData(const std::string& bezierPath) {
    if (const auto known = cacheBDataDic.find(bezierPath); known != cacheBDataDic.end()) return known->second;
    auto route = BezierData::Load(bezierPath, [&](const engine::Asset*) {
        engine::LogError("GetBezierData resObj is null ; bundle:" + bezierPath);
    });
    // Failures are not stored, so a further call loads and logs again.
    if (route) cacheBDataDic[bezierPath] = route;
    return route;
}

void TrackManager::DestroyAllWorkTrack() {
    for (const auto& track : workTracks) track->End();
}

void TrackManager::Clear() {
    DestroyAllWorkTrack();
    cacheBDataDic.clear();
    cacheTrackSaveDataDic.clear();
}

}  // namespace client
