#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "client/summon/CardDraw.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Camera;
class Light;
class MeshRenderer;
class RenderTexture;
class Texture;
class Volume;
}  // namespace engine

namespace client {

class TimelineController;

/// The scene in which players summon characters and items, driven by the scripts. The player paints on a canvas, three
/// shots play, and then the cards turn, with the painting on their backs.
///
/// In all lists of cards and slots the first one is the large card, and the others are those of the draw.
class CallKnightLogic : public engine::Component {
public:
    static inline engine::Ref<CallKnightLogic> Instance;

    using Nodes = std::vector<engine::Ref<engine::Node>>;

    // From the scene.

    engine::Ref<engine::Camera> sceneCamera, setFrameCamera;
    /// The volume with the tone mapping.
    engine::Ref<engine::Volume> volume;
    /// Each has a director below it. Below the first one are also the cameras of the shots, "VCam 1" and so on.
    engine::Ref<engine::Node> setFrameTimeline, tickBackTimeline;
    engine::Ref<engine::Node> tickBackMask, tickBackPaint;
    std::vector<engine::Ref<engine::MeshRenderer>> cardBacklist;
    Nodes turnCardlist;
    Nodes cardBackPos, cardBackScale, cardBackRotation;
    /// Pictures of the backs, by grade.
    std::vector<std::string> cardBackPathList, equipBackPathList;
    Nodes effect1, effect2, effect3, effect4, effect5, effect6, effect7, effect8, effect10, itemCallEffect;
    engine::Ref<engine::Light> onelight;

    // Sizes of the effects, each with the list above that it belongs to.

    glm::vec3 dakabeichuxian{65};                  ///< effect1
    glm::vec3 xiaokachuxian{35};                   ///< effect2
    glm::vec3 zhengmiansaoguang{45};               ///< effect3 in a draw of characters
    glm::vec3 zhengmiansaoguangVir{85, 76, 60};    ///< effect3 in a draw of items
    glm::vec3 dakaposuibaozha{1};                  ///< effect5
    glm::vec3 kabeisaoguang{48, 43, 1};            ///< effect6
    glm::vec3 kaika{48, 43, 1};                    ///< effect7
    glm::vec3 tenCallCenterBigEffect{46, 38, 40};  ///< effect10

    // Where the magic circles lie behind the backs, for a character and for an item.

    glm::vec3 ssrPos{0, 0.033f, -2}, CardFazhenScale{70, 70, 1};
    glm::vec3 virtuePos{0, 0, 0.01f}, virtueFazhenScale{200};

    /// Dresses the scene for a new result. What was still on its way for the last one is dropped.
    void TimelineFirstPlayPause(CardResult result);
    /// A card has become a better one. The first card of the draw is 1.
    void ChangeCardBackTextureAndFaZhen(int nIndex);

    void SetSceneCamera();
    void SetACESWeight(float weight);

    /// Plays the shots, each through the camera with that number.
    void randomVirCameraSetClip(const std::vector<int>& randomList);
    /// The shots are over; also to skip them.
    void SetFrameTimelineStopped();
    /// Puts the painting on the backs of the cards.
    void PlayCardBackTimelineSet();
    /// Plays the timeline that turns the cards.
    void PlayCardBackTimeline();
    void CardBackStopped(bool isNeedLuaCall);

    /// Effects wait in hidden slots. The type counts the lists above, from 0.
    void PlayOneCallEffect(int effectType, int cardIndex);
    void DisableOneCallEffect(int effectType, int cardIndex);
    void CloseFirstAndSecondEffect();

    void ResetCardBackList();
    /// Removes the effects of the last draw, and shows the painting for another one.
    void CallAgainResetScene();

    /// Whether the canvas takes strokes.
    bool IsCanDraw = false;

    // The painting. It is kept in a file until the next one.

    void SetTickBackPaint(const std::shared_ptr<engine::Texture>& painting);
    void SaveTickBackPaint();
    /// Shows the painting from its file. False when there is none; what shows then stays.
    bool GetTickBackPaint();
    void SetCallBackPaint(const std::shared_ptr<engine::Texture>& painting, glm::vec4 drawSetting,
                          glm::vec4 canvasSetting);
    std::shared_ptr<engine::Texture> GetDrawTexture() const;

    // For the draw.

    std::array<const Nodes*, 9> Effects() const;
    /// Destroyed with CallAgainResetScene.
    void NeedDestoryEffectAdd(engine::Ref<engine::Node> newEffect);
    /// The controller below the node of the cards that turn; may be missing.
    engine::Ref<TimelineController> CardBackController() const;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    engine::Ref<engine::Node> Slot(int effectType, int cardIndex, const char* operation) const;
    void ClearCallEffect();

    /// Set from the start of the shots, and of the cards' turn, until the scripts were told of the end.
    bool mAreShotsOpen = false, mIsTurnOpen = false;
    std::unique_ptr<CardDraw> mDraw;
    std::vector<engine::Ref<engine::Node>> needDestoryEffect;
    std::shared_ptr<engine::RenderTexture> havePaintTexture;

    BOOST_DESCRIBE_CLASS(CallKnightLogic, (Component),
                         (sceneCamera, setFrameCamera, volume, setFrameTimeline, tickBackTimeline, tickBackMask,
                          tickBackPaint, cardBacklist, turnCardlist, cardBackPos, cardBackScale, cardBackRotation,
                          cardBackPathList, equipBackPathList, effect1, effect2, effect3, effect4, effect5, effect6,
                          effect7, effect8, effect10, itemCallEffect, onelight, dakabeichuxian, xiaokachuxian,
                          zhengmiansaoguang, zhengmiansaoguangVir, dakaposuibaozha, kabeisaoguang, kaika,
                          tenCallCenterBigEffect, ssrPos, CardFazhenScale, virtuePos, virtueFazhenScale),
                         (), ())
};

}  // namespace client
