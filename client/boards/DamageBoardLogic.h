#pragma once

#include <memory>
#include <string>

#include "client/resources/LoadTicket.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class WidgetLabel;
class WidgetSprite;
}  // namespace engine

namespace client {

struct CombatTextRecord;

/// A number or a short text that moves, rests and fades, as a row of the table "CombatText" says, and then goes back to
/// its pool.
class DamageBoardLogic : public engine::Component {
public:
    enum class BoardShowType {
        Fight,  ///< over a point of the scene
        UI      ///< where its parent is
    };

    engine::Ref<engine::WidgetLabel> Label;
    /// Behind the text, for rows that want it.
    engine::Ref<engine::WidgetSprite> BackGround;
    /// How long it rests, in milliseconds: as the row says, unless it is set after the start.
    int StayTime = 0;
    /// Expires with this number, which tells DamageBoardManager that it no longer counts.
    std::shared_ptr<const void> place;

    /// Starts the row `tableId`. With `ignorePostion` it moves as one of the UI, whatever its type.
    void StartAction(glm::vec3 position, int tableId, const std::string& value, BoardShowType showType,
                     bool ignorePostion);
    /// Once a frame.
    void MgrUpdate();

protected:
    void OnDestroy() override;

private:
    enum class DamageBoardActionStage { Invaild, Stage1, Stage2, Stage3 };

    void SetLook(const std::string& value);
    void LoadFont(const std::string& name);
    void Begin();
    /// Puts the label over its point of the scene, one step further from it. False when no camera shows that: the label
    /// stays where it is.
    bool Follow(glm::vec2 step);
    void Move(float seconds);
    void CheckStage(float seconds);
    void Finish();
    void FitShade();

    std::shared_ptr<const CombatTextRecord> Record;
    LoadTicket mFont;
    std::string mFontName;

    DamageBoardActionStage ActionStage = DamageBoardActionStage::Invaild;
    /// The length of this stage, and how much of it has passed, in seconds.
    float MaxTime = 0, Duration = 0;
    bool mFollows = false;
    glm::vec3 WorldPos{0};
    /// Offset from WorldPos, in units of the label like the two below.
    glm::vec2 ChangePos{0};
    glm::vec2 Speed{0}, Accelerate{0};
    /// Change of the scale and of the alpha in a second.
    float ScaleChg = 0, AlphaChg = 0;
    /// The background has not been fitted to the text yet.
    bool mMustFitShade = false;

    BOOST_DESCRIBE_CLASS(DamageBoardLogic, (Component), (Label, BackGround), (), ())
};

}  // namespace client
