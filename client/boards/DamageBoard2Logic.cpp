/*
 * Shows a number as a row of single-digit labels that jump up in turn over a target. StartAction
 * fixes the offset, the target and the digits; from then on OnFrame drives everything from
 * viewIndex, which counts frames and not seconds. When the last digit has landed and rested,
 * RemoveSelf clears the state and gives the node back to the pool. The labels in the list stay for
 * the next number.
 */
#include "client/boards/DamageBoard2Logic.h"

#include <algorithm>

#include "client/boards/DamageBoardManager.h"
#include "client/camera/CameraManager.h"
#include "client/core/Logger.h"
#include "client/core/Random.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/tables/Table.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetLabel.h"

namespace client {

// StartX and StartY are both bounds of the horizontal offset, MinY and MaxY those of the vertical
// one. Offset and target must be set before UpdatPostion, which reads both.
void DamageBoard2Logic::StartAction(int value, glm::vec3 worldPos, int tableId, std::uint64_t targtId) {
    _worldPos = worldPos;
    if (const auto row = Table::CombatText.Get(tableId))
        _begginOffset = {row->StartX + MyRandom::Random(row->StartY - row->StartX),
                         row->MinY + MyRandom::Random(row->MaxY - row->MinY), 0};
    TargetId = targtId;
    UpdatPostion();
    SetValue(value);
}

// Labels are only added when the number is longer than any before; numberCount says how many of
// them are in use. A minus sign takes a label, too.
void DamageBoard2Logic::SetValue(int value) {
    const std::string digits = std::to_string(value);
    for (std::size_t i = 0; i < digits.size(); ++i) {
        if (i == list.size()) CreateOne();
        list[i]->SetText(digits.substr(i, 1));
    }
    numberCount = static_cast<int>(digits.size());
    mViewPer = ViewPer;
    mMaxHeight = maxHeight;
    if (ViewPer >= 0) return;
    // Longer numbers jump higher.
    struct Jump {
        int sixths, frames;
    };
    constexpr Jump Jumps[] = {{3, 5}, {3, 5}, {4, 5}, {5, 6}, {6, 6}, {7, 7}, {8, 8}};
    // The index is the number of characters, and six or more share the last entry. With a
    // maxHeight of 30, one digit rises 15 in 5 frames, four rise 30 in 6, and six rise 40 in 8.
    const Jump& jump = Jumps[std::min<std::size_t>(digits.size(), std::size(Jumps) - 1)];
    mMaxHeight = maxHeight * jump.sixths / 6;
    mViewPer = jump.frames;
}

void DamageBoard2Logic::CreateOne() {
    const auto node = engine::Instantiate(Label->GetNode(), Label->GetNode().Parent());
    node->SetLocalPosition({static_cast<float>(list.size()) * static_cast<float>(Label->Width()), 0, 0});
    list.push_back(node->Get<engine::WidgetLabel>());
}

void DamageBoard2Logic::UpdatPostion() {
    // Once the target is gone, the number stays over the last position known.
    if (const ObjBaseEx* target = ObjManagerEx::Instance().GetObj(TargetId)) _worldPos = target->GetPosition();
    const auto cameras = CameraManager::Instance;
    const auto manager = DamageBoardManager::Instace;
    if (!cameras || !cameras->HasCurCamera() || !manager || !manager->UiCamera) return;
    const glm::vec3 point = cameras->CurCameraWorld2ViewportPoint(_worldPos);
    const glm::vec3 place = manager->UiCamera->CachedCamera()->ViewportToWorld(point);
    GetNode().SetPosition({place.x, place.y, 0});
    // SetPosition has just replaced the old place, so the offset does not add up from frame to
    // frame.
    const glm::vec3 local = GetNode().LocalPosition() + _begginOffset;
    GetNode().SetLocalPosition({local.x, local.y, 0});
}

void DamageBoard2Logic::OnFrame() {
    const int step = std::max(OnePer, 1), newest = viewIndex / step;
    if (viewIndex % step == 0 && newest < numberCount) {
        list[static_cast<std::size_t>(newest)]->GetNode().SetActive(true);
        Place(newest, 0);
    }
    for (int i = 0; i <= std::min(newest, numberCount - 1); ++i) Place(i, viewIndex - i * step);
    UpdatPostion();
    // Three digits with the default settings give 9 + 20 + 5 = 34, so the board goes after 35
    // frames. The last digit has landed in frame 27, counted from 0.
    if (++viewIndex > numberCount * step + 2 * mViewPer + StayView) RemoveSelf();
}

/// Falls by the same steps as it rises.
void DamageBoard2Logic::Place(int digit, int frame) {
    // With a rise of 10 frames, frame 11 counts as 10 again and frame 21 as 0. Later ones turn
    // negative, which leaves the digit on the ground.
    if (frame > mViewPer) frame = 2 * mViewPer + 1 - frame;
    if (frame < 0 || mViewPer == 0) return;
    engine::Node& node = list[static_cast<std::size_t>(digit)]->GetNode();
    glm::vec3 place = node.LocalPosition();
    place.y = static_cast<float>(mMaxHeight * frame / mViewPer);
    node.SetLocalPosition(place);
}

void DamageBoard2Logic::Reset() {
    for (std::size_t i = 0; i < list.size(); ++i) {
        if (list[i])
            list[i]->GetNode().SetActive(false);
        else
            Logger::Error("{0} is null", i);
    }
    viewIndex = numberCount = 0;
}

void DamageBoard2Logic::RemoveSelf() {
    GetNode().SetActive(false);
    // The next use of this node must begin at frame 0 with all digits hidden, also those that a
    // shorter number would not touch.
    Reset();
    ComplexObjectPool::Release(&GetNode());
}

void DamageBoard2Logic::TestRand() {
    Reset();
    constexpr int Ranges[][2] = {{1, 9}, {10, 99}, {100, 999}, {1000, 9999}, {1000, 99999}};
    const auto& [least, end] = Ranges[MyRandom::Random(static_cast<int>(std::size(Ranges)))];
    SetValue(MyRandom::Random(least, end - 1));
}

}  // namespace client
