/*
 * Runs one floating text through three stages: it moves, rests, then moves on while it fades.
 * StartAction takes the look and the start from a row of the table and enters the board in
 * DamageBoardManager, which then calls MgrUpdate. Each update moves the label first and checks the
 * stage after. A board in the stage Invaild is finished by its next update, so a start that breaks
 * off after the entry still returns its node to the pool.
 */
#include "client/boards/DamageBoardLogic.h"

#include "client/boards/DamageBoardManager.h"
#include "client/camera/CameraManager.h"
#include "client/core/Logger.h"
#include "client/core/Random.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

// Row -1 stands for no color of its own and gives the default one.
engine::Color ColorOf(int row) {
    return row == -1 ? engine::Color() : GameUtils::GetTableColor(row);
}

/// A whole number from `first` up to, not including, `end`.
float Between(int first, int end) {
    // An empty or reversed range gives `first`, so a row may fix the value by repeating it.
    return static_cast<float>(end > first ? MyRandom::Random(first, end - 1) : first);
}

/// Any number between both.
float Within(int least, int most) {
    // The random number is whole, so the range is cut into thousandths: between 10 and 20, a draw
    // of 250 gives 12.5.
    constexpr int Steps = 1000;
    return engine::Lerp(static_cast<float>(least), static_cast<float>(most),
                        static_cast<float>(MyRandom::Random(0, Steps)) / Steps);
}

float SecondsOf(int milliseconds) {
    return static_cast<float>(milliseconds) / 1000;
}

}  // namespace

void DamageBoardLogic::StartAction(glm::vec3 position, int tableId, const std::string& value, BoardShowType showType,
                                   bool ignorePostion) {
    if (!DamageBoardManager::Instace) return;
    // The entry comes before the checks below: a board that fails one of them is still updated,
    // and so released.
    DamageBoardManager::Instace->AddLogic(this);
    ActionStage = DamageBoardActionStage::Invaild;
    Record = Table::CombatText.Get(tableId);
    if (!Record) return;
    SetLook(value);

    WorldPos = position;
    // Only a following label is placed anew from WorldPos in every frame. Any other moves from its
    // local position and needs no camera.
    mFollows = showType == BoardShowType::Fight && !ignorePostion;
    ChangePos = {Between(Record->StartX, Record->StartY), Between(Record->MinY, Record->MaxY)};
    Label->GetNode().SetLocalPosition({ChangePos, 0});
    Label->GetNode().SetActive(true);
    if (mFollows) {
        if (!DamageBoardManager::Instace->UiCamera) return Logger::Error("DamageBoardManager.Instace.UiCamera == null");
        if (!Follow(glm::vec2(0))) return;
    }
    Begin();
}

void DamageBoardLogic::SetLook(const std::string& value) {
    // CheckStage reads this only when the first stage ends, so a caller may still change it after
    // StartAction.
    StayTime = Record->StopTime1;
    mMustFitShade = true;
    if (BackGround) BackGround->GetNode().SetActive(Record->IsShowShade == 1);
    LoadFont(Record->FontPath);
    Label->SetOverflow(engine::WidgetLabel::Overflow::ResizeFreely);
    const bool isGradient = Record->FontType == 1;
    Label->SetApplyGradient(isGradient);
    Label->SetColor(isGradient ? engine::Color() : ColorOf(Record->Color1));
    if (isGradient) {
        Label->SetGradientTop(ColorOf(Record->Color1));
        Label->SetGradientBottom(ColorOf(Record->Color2));
    } else {
        Label->SetEncoding(true);
    }
    // Without a shadow of its own it keeps the one that it had.
    if (Record->Shadow != -1) {
        Label->SetEffect(engine::WidgetLabel::Effect::Shadow);
        Label->SetEffectColor(ColorOf(Record->Shadow));
    }
    const auto prefix = Record->FontAdd > 0 ? Table::DictionaryFight.Get(Record->FontAdd) : nullptr;
    Label->SetFontSize(Record->FontSize1);
    Label->SetText(prefix ? prefix->Desc + value : value);
}

// The callback sets mFontName only when the font has arrived, and it uses locals by reference, so
// it has to run before LoadTicket::Now returns. After a failure the name still differs, and the
// next start with this font tries again.
void DamageBoardLogic::LoadFont(const std::string& name) {
    // A row without a font takes any.
    if (name.empty() || mFontName == name) return;
    const std::string path = "UI/Font/" + name + ".asset";
    LoadTicket load = LoadTicket::Now(path, [&](const std::shared_ptr<engine::Asset>& asset) {
        const auto font = std::dynamic_pointer_cast<engine::Font>(asset);
        if (!font) return engine::LogError("StartAction resObj is null ; bundle:" + path);
        Label->SetFont(font);
        mFontName = name;
    });
    // The old ticket is replaced only together with the font; if loading fails, the label goes on
    // with the old font and its ticket.
    if (mFontName == name) mFont = std::move(load);
}

void DamageBoardLogic::Begin() {
    // The last run of a pooled board may have left the label scaled and faded.
    Label->GetNode().SetLocalScale(glm::vec3(1));
    Label->SetAlpha(1);
    ActionStage = DamageBoardActionStage::Stage1;
    Duration = AlphaChg = 0;
    MaxTime = SecondsOf(Record->MoveTime1);
    // Despite its name the column is used as a rate, in thousandths of scale a second: 500 makes
    // the label grow from 1 to 1.2 in 0.4 seconds.
    ScaleChg = static_cast<float>(Record->EndFontSize1) / 1000;
    Speed = {Record->SpeedX1, Record->SpeedY1};
    Accelerate = {Within(Record->AddSpeedXMin, Record->AddSpeedXMax),
                  Within(Record->AddSpeedYMin, Record->AddSpeedYMax)};
}

// The frame.

void DamageBoardLogic::MgrUpdate() {
    // The stages have never begun, such as without a row.
    if (ActionStage == DamageBoardActionStage::Invaild) return Finish();
    const float seconds = engine::Time().delta;
    Move(seconds);
    CheckStage(seconds);
    if (mMustFitShade) FitShade();
}

bool DamageBoardLogic::Follow(glm::vec2 step) {
    const auto cameras = CameraManager::Instance;
    const auto uiCamera = DamageBoardManager::Instace->UiCamera;
    if (!cameras || !uiCamera || !cameras->HasCurCamera()) return false;
    // Steps add up only when there is a camera, so the label does not leap ahead after a time
    // without one.
    ChangePos += step;
    const glm::vec3 point = cameras->CurCameraWorld2ViewportPoint(WorldPos);
    // Points behind the camera have a place in the picture, too.
    const bool isSeen = point.z > 0 && point.x >= 0 && point.x <= 1 && point.y >= 0 && point.y <= 1;
    engine::Node& node = Label->GetNode();
    // This hides the label, not the board: updates go on, and the label comes back at the right
    // place.
    node.SetActive(isSeen && cameras->GetCurCameraActiveState());
    const glm::vec3 place = uiCamera->CachedCamera()->ViewportToWorld(point);
    node.SetPosition({place.x, place.y, 0});
    // The offset is in local units, so it can only be added after the point of the scene has been
    // set as a position.
    const glm::vec3 local = node.LocalPosition();
    node.SetLocalPosition({local.x + ChangePos.x, local.y + ChangePos.y, 0});
    return true;
}

void DamageBoardLogic::Move(float seconds) {
    engine::WidgetLabel& label = *Label;
    engine::Node& node = label.GetNode();
    // The speed changes before it is used: 100 with an acceleration of -200 over 0.1 seconds
    // becomes 80, which makes a step of 8.
    const glm::vec2 speed = Speed + Accelerate * seconds, step = speed * seconds;
    if (mFollows) {
        // Without a camera, speed, scale and alpha stand still as well, while CheckStage goes on
        // counting the time.
        if (!Follow(step)) return;
    } else if (step != glm::vec2(0)) {
        const glm::vec3 before = node.LocalPosition();
        node.SetLocalPosition({before.x + step.x, before.y + step.y, 0});
    }
    Speed = speed;
    const glm::vec2 scale = glm::vec2(node.LocalScale()) + ScaleChg * seconds;
    // A shrinking label keeps its last scale rather than turn negative, which would mirror it.
    if (ScaleChg != 0 && scale.x >= 0 && scale.y >= 0) node.SetLocalScale({scale, 1});
    if (AlphaChg != 0) label.SetAlpha(label.Alpha() + AlphaChg * seconds);
}

/// The rest of a stage's last frame is lost.
void DamageBoardLogic::CheckStage(float seconds) {
    Duration += seconds;
    // At most one stage ends in an update, so a stage with a time of 0 still takes one.
    if (Duration < MaxTime) return;
    Duration = 0;
    switch (ActionStage) {
        case DamageBoardActionStage::Stage1:
            ActionStage = DamageBoardActionStage::Stage2;
            MaxTime = SecondsOf(StayTime);
            ScaleChg = 0;
            Speed = Accelerate = glm::vec2(0);
            break;
        case DamageBoardActionStage::Stage2:
            ActionStage = DamageBoardActionStage::Stage3;
            MaxTime = SecondsOf(Record->MoveTime2);
            ScaleChg = static_cast<float>(Record->EndFontSize2) / 1000;
            // The number has faded out when its time ends.
            AlphaChg = MaxTime > 0 ? -1 / MaxTime : 0;
            Speed = {Record->SpeedX2, Record->SpeedY2};
            Accelerate = {Record->AddSpeedX2, Record->AddSpeedY2};
            break;
        case DamageBoardActionStage::Stage3:
        case DamageBoardActionStage::Invaild:
            Finish();
    }
}

void DamageBoardLogic::Finish() {
    // This makes a stray further update end the board instead of reading an old stage.
    ActionStage = DamageBoardActionStage::Invaild;
    place.reset();
    DamageBoardManager::Instace->RemoveLogic(this);
    ComplexObjectPool::Release(&GetNode());
}

void DamageBoardLogic::OnDestroy() {
    // A board destroyed in the middle of its run must leave the list, since the manager calls its
    // entries without a check. The manager itself may be gone first.
    if (DamageBoardManager::Instace) DamageBoardManager::Instace->RemoveLogic(this);
}

void DamageBoardLogic::FitShade() {
    mMustFitShade = false;
    if (!BackGround || !BackGround->GetNode().Active()) return;
    constexpr int Margin = 10;
    // A text 50 wide in font size 24 gets a background of 60 by 34.
    BackGround->SetSize(Label->Width() + Margin, Record->FontSize1 + Margin);
}

}  // namespace client
