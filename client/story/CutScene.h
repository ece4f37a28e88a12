#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/resources/LoadTicket.h"
#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Animator;
class Camera;
class CameraBrain;
class Director;
class Material;
class Node;
}  // namespace engine

namespace client {

class TL_DialogBehaviour;
class TimelineMgr;
class TimelinePlayer;
class TimelineSound;

/// A clip that shows a material, which is loaded before the cut-scene begins.
class MaterialClip {
public:
    virtual ~MaterialClip() = default;
    /// The full name of the material; empty for none.
    virtual std::string MaterialName() const = 0;
};

/// A clip that covers the picture.
class CoveringClip {
public:
    virtual ~CoveringClip() = default;
    /// Covers the picture as at the start of the clip.
    virtual void Cover() const = 0;
};

/// A cut-scene from the moment it opens until it closes: its loads, its progress, and what must be put back.
/// TimelineMgr::Shown is the present one.
class CutScene : public std::enable_shared_from_this<CutScene> {
public:
    CutScene(TimelineMgr& manager, std::string name, int type);
    ~CutScene();
    void Load();
    /// False while it is closing already: the scripts hear of it, and may close it again.
    bool Close();

    // Time. While it stands still, subtitles stay.

    void Pause();
    /// Does nothing while it is held.
    void Resume();
    /// Resumes, and puts everything in its place at once.
    void GiveNameResume();
    /// Stands still until a tap or the scripts release it.
    void Hold();
    void Release();
    bool IsHeld() const { return mPhase == Phase::Held; }
    /// Skips to the end of the present line or card.
    void OnDialogCallTimelineJump();
    void OnFixed(float seconds);

    // Calls of scripts and players.

    void OnDialogCallTimelineResume();
    /// Lines then end by themselves, a moment after they were heard.
    void OnSetTimelineAutoState(bool on);
    /// Shows the subtitles of this moment, or hides them.
    void OnSetTimelineMgrLabelState(bool on);
    /// Called when the player taps beside all buttons.
    void OnTimelineStatePlayerInput();

    // Actors.

    /// The answer to GetModelInfo, for the actor that was asked for last. Another answer changes the model, also while
    /// the cut-scene plays.
    void SetModelInfo(const std::string& modelInfo);
    engine::Ref<engine::Animator> GetAnimParent(int objId) const;

    // Services for clips.

    /// Binds tracks to objects of the scene, by name; again after the scene has changed.
    void BindSceneObj();
    /// Switches all directors of that name.
    void OnSetDirectorMuteState(const std::string& name, bool on);
    /// At the end the face will be as it is now.
    void KeepFace(engine::Animator& animator);
    /// A copy that belongs to the cut-scene. Null while it loads, and when there is none.
    std::shared_ptr<engine::Material> GetMaterial(const std::string& name);
    /// The end of this line is watched from now on. The one before ends without a wait.
    void WatchLine(std::shared_ptr<TL_DialogBehaviour> line);
    void EndLine(bool mayWait);

    /// Where skipping leads, in seconds of the director; -1 for nowhere.
    double TimelineJumpTime = -1;
    /// The player has skipped the line: it ends without a wait.
    bool DontPause = false;
    bool TimelineDialogAutoState = false;
    /// A line is open: scripts hear of taps.
    bool TimelineDialogState = false;
    /// Taps are ignored.
    bool DontInputState = false;
    /// Whether each kind of subtitle shows just now.
    bool CurLabelNeedShow = false, CurSpecialLabelNeedShow = false;

private:
    enum class Phase { Asking, Loading, Playing, Paused, Held };
    struct LoadedMaterial {
        LoadTicket load;
        std::shared_ptr<engine::Material> material;
        bool isPending = true;
    };
    /// The weight of the layer "Face Layer", and the parameter "facetype".
    struct Face {
        float weightValue;
        int faceValue;
    };
    struct Place {
        engine::Ref<engine::Node> transform;
        glm::vec3 startPos{0};
        glm::quat startRot{1, 0, 0, 0};
        glm::vec3 startScale{1};
    };

    /// Scripts may have closed it in any call, and opened another.
    bool IsShown() const;
    bool IsStory() const { return mType == 2; }
    void SetUp(const engine::Node& source);
    void AskForModel(TimelinePlayer& player);
    void OnModel();
    /// Scripts may have destroyed actors and sounds in any call.
    void ForgetGone();
    bool IsComplete() const;
    /// Begins, once everything is there.
    void Play();
    void OnStopped();
    void ForgetVoice();
    /// Covers the picture and places the camera. A cut-scene that begins inside a click is drawn once before its
    /// director shows anything.
    void ShowBeginning() const;
    void PutBack();
    void GiveBackFaces() const;

    TimelineMgr& mManager;
    std::string mName;
    int mType;
    Phase mPhase = Phase::Asking;
    bool mIsClosing = false;

    LoadTicket mLoad;
    engine::Ref<engine::Node> mObj;
    engine::Ref<engine::Camera> mCamera;
    engine::Ref<engine::CameraBrain> brain;
    /// The main one; null until it plays.
    engine::Ref<engine::Director> director;
    std::vector<engine::Ref<engine::Director>> playableDirectors;
    std::vector<engine::Ref<TimelinePlayer>> players;
    std::vector<engine::Ref<TimelineSound>> sounds;
    engine::Ref<TimelinePlayer> mAsked;
    bool mIsAnswered = false;
    std::map<std::string, LoadedMaterial> TimelineMaterialMgr;

    std::shared_ptr<TL_DialogBehaviour> mLine;
    /// Objects of the scene, by the names that the template has for them.
    std::map<std::string, Place> SceneObjDic;
    std::map<engine::Ref<engine::Animator>, Face> FaceChangeWeight;
};

}  // namespace client
