#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/tracks/BezierData.h"
#include "client/tracks/TrackRecord.h"
#include "engine/object/Component.h"

namespace client {

/// The ends of a flight, its speed, and what it shows.
struct TrackBaseParameter {
    enum class TrackMode { Once, Loop };

    glm::vec3 mTargetV3{0}, mOriginV3{0};
    /// A template, taken from the pool; without one a cube flies.
    std::string mShowResource;
    /// Ways a second: at 2 it is there after half a second.
    float mSpeed = 1;
    TrackMode mode = TrackMode::Once;
};

/// Lets things fly from one place to another: straight, in a spiral about that line, or along a route that is turned
/// about it. They move in fixed steps, also while what they show is still loading.
class TrackManager : public engine::Component {
public:
    using CallBack = std::function<void()>;

    /// Ends one flight early; its callback then never comes. Harmless when it has landed.
    class Flight {
    public:
        Flight() = default;
        void Stop();
        /// False also when it could not begin.
        bool IsFlying() const;

    private:
        friend TrackManager;
        struct Track;
        Flight(std::shared_ptr<Track> track);
        std::weak_ptr<Track> mTrack;
        /// Tracks are reused: one with another number has a later flight.
        unsigned mNumber = 0;
    };

    static inline engine::Ref<TrackManager> Instance;
    static constexpr const char* bezierDataPath = "Table/BezierData/";

    // The callback comes when the flight lands, before its object goes; never for one that loops.

    Flight PlayLine(const TrackBaseParameter& parameter, CallBack endCallBack);
    /// Circles at `radius`, by so many degrees in each step. `flyDis` is the share of the way, up to half of it, in
    /// which the circle widens, and narrows again.
    Flight PlayRotate(const TrackBaseParameter& parameter, float radius, float flyDis, float speedRotate,
                      CallBack endCallBack);
    /// A route by the name of its file, turned by so many degrees. Nothing flies, after an error line, without it.
    Flight PlayBezierWithAngle(const TrackBaseParameter& parameter, const std::string& bezierName, float angle,
                               CallBack endCallBack);
    Flight PlayBezierWithAngle(const TrackBaseParameter& parameter, std::shared_ptr<const BezierData> bData,
                               float angle, CallBack endCallBack);

    /// Starts `num` flights at once, turned by random angles of that range. They come in pairs that mirror each other,
    /// and the last of an odd number flies upright. Only the first one calls back.
    void PlayBezier(const TrackBaseParameter& parameter, const std::shared_ptr<const BezierData>& bData, int num,
                    float angleRange, CallBack endCallBack);
    /// PlayBezier with a route by its whole path in the content.
    void PlayBezierWithPath(const TrackBaseParameter& parameter, const std::string& bezierPath, int num,
                            float angleRange, CallBack endCallBack);
    /// PlayBezier along these points. Throws for a number of them that makes no route.
    void PlayBezierWithRealPoint(const TrackBaseParameter& parameter, std::vector<glm::vec3> realPoints, int num,
                                 float angleRange, CallBack endCallBack);
    /// Flies as an author has tuned it: see TrackRecord. Throws when there is no such record.
    void PlayWithTrackPath(glm::vec3 targetV3, glm::vec3 originV3, const std::string& showResource,
                           const std::string& trackName, CallBack endCallBack);

    /// Null, after an error line, when there is no such route. It stays until Clear.
    std::shared_ptr<const BezierData> GetBezierData(const std::string& bezierPath);

    /// No callback comes.
    void DestroyAllWorkTrack();
    /// Stops all flights, and forgets routes and records.
    void Clear();

protected:
    void OnCreate() override;
    void OnFixed() override;
    void OnDestroy() override;

private:
    using Track = Flight::Track;

    /// Takes a track that is ready to fly, with the z axis of its frame along the way.
    std::shared_ptr<Track> Begin(const TrackBaseParameter& parameter, CallBack endCallBack);
    static void RequestObject(const std::shared_ptr<Track>& track, const std::string& resource);

    std::vector<std::shared_ptr<Track>> workTracks, freeTracks;
    std::map<std::string, std::shared_ptr<const BezierData>> cacheBDataDic;
    std::map<std::string, TrackRecord> cacheTrackSaveDataDic;

    BOOST_DESCRIBE_CLASS(TrackManager, (Component), (), (), ())
};

}  // namespace client
