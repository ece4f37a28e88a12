/*
 * Ties a game object to a head board from the pool and passes the object's changes on to it.
 * InitByBase picks the parent, Create requests a prefab, Take accepts or refuses the node when it
 * arrives, and GiveBack returns it. Until Take succeeds mBoard is null and the forwarded calls are
 * dropped, so Take finishes by reading the current values from Owner. The number in mRequest tells
 * the current request from outdated ones.
 */
#include "client/boards/NameBoardEx.h"

#include <utility>

#include "client/boards/FollowConstraint.h"
#include "client/boards/NameBoard.h"
#include "client/boards/NameBoardDepth.h"
#include "client/core/Logger.h"
#include "client/objects/ModelViewEx.h"
#include "client/objects/ObjBaseEx.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/ui/UIRootLua.h"
#include "engine/object/Node.h"

namespace client {

using engine::Node;
using engine::Ref;

void NameBoardEx::InitByBase(float headHeight, engine::Color) {
    mHeadInfoHeight = headHeight;
    // Over a preview in a window, the board belongs into that window.
    if (Owner->GetObjType() != OBJ::UIPlayerName)
        mNameBoardRoot = UIRootLua::Instance ? UIRootLua::Instance->HeadBoardRoot : nullptr;
    else if (const Ref<Node> root = Owner->GameRoot())
        mNameBoardRoot = root->Parent() ? root->Parent() : root;
    Create();
}

void NameBoardEx::Create() {
    GiveBack();
    // Raised before the checks below, so that an earlier request still on its way is refused even
    // when the object no longer gets a board.
    const int request = ++mRequest;
    const bool isNamed = Owner->GetName().find_first_not_of(" \t\r\n") != std::string::npos;
    if (!isNamed || Owner->GetBloodType() == 1) return;
    const char* path = Owner->GetObjType() == OBJ::DROPITEM ? "UI/DropItemNameBoard.prefab" : "UI2/NameBoardNew.prefab";
    // Holds only a weak pointer, so a pending request doesn't keep this object alive. A node that
    // nobody takes goes back to the pool here.
    const auto arrive = [self = weak_from_this(), request](Ref<Node> node) {
        if (!node) return;
        const auto holder = self.lock();
        if (!holder || holder->mRequest != request || !holder->Take(*node)) ComplexObjectPool::Release(node);
    };
    ComplexObjectPool::NewObject(path, arrive, false);
}

bool NameBoardEx::Take(Node& node) {
    const Ref<Node> body = Owner->ObjTransform();
    // The body may have vanished since the request, which is ordinary and gets no warning, unlike
    // a missing NameBoard or mount point.
    if (!body || !body->Active() || Owner->GetObjState() == ObjState::Deleted) return false;
    const auto refuse = [this](const char* line) {
        Logger::Warn(line, Owner->GetName(), Owner->GetObjId());
        return false;
    };
    const Ref<NameBoard> board = node.Get<NameBoard>();
    if (!board) return refuse("null==NameBoard [{0}]_[{1}]");
    board->Reset();
    const Ref<Node> anchor = Owner->GetMountPoint(MountPoint::Top);
    if (!anchor) return refuse("null==owner [{0}]_[{1}]");
    // Stays hidden while it is moved and filled; SetVisible shows it again during the refresh if
    // the object shows its hit points.
    node.SetActive(false);
    board->SetOwner(anchor, mNameBoardRoot, mHeadInfoHeight);
    if (board->mConstraint) board->mConstraint->Run();
    // Has to be set before the refresh, which uses mBoard without a test.
    mBoard = board;
    OnNameBoardRefresh();
    if (const auto depth = node.Get<NameBoardDepth>()) depth->Open();
    return true;
}

void NameBoardEx::GiveBack() {
    // mBoard is emptied first, so a second call finds nothing and can't release the same node
    // twice.
    const Ref<NameBoard> board = std::exchange(mBoard, nullptr);
    if (!board) return;
    board->GetNode().SetActive(false);
    board->InPool();
    ComplexObjectPool::Release(&board->GetNode());
}

void NameBoardEx::RemoveSelf() {
    GiveBack();
    // Makes pending arrivals fail the comparison in Create, so Take never runs with the Owner that
    // is cleared next.
    ++mRequest;
    Owner = nullptr;
    mNameBoardRoot = nullptr;
}

// Without a board it asks for one again, as an earlier request may have been refused. An existing
// board is kept and only follows the mount point asked for anew.
void NameBoardEx::OnMorphed() {
    if (!mBoard) return Create();
    if (mBoard->mConstraint) mBoard->mConstraint->target = Owner->GetMountPoint(MountPoint::Top);
}

void NameBoardEx::OnNameBoardRefresh() {
    NameBoard& board = *mBoard;
    board.HideName();
    board.SetCamp(Owner->GetCamp());
    // Must precede ResetHpBar, which reads it to decide whether the bar appears.
    board.bloodType = Owner->GetBloodType();
    SetVisible(Owner->IsShowHp());
    board.ResetHpBar(Owner->GetNowHp(), Owner->GetMaxHp());
    board.ResetEnergyPoint(Owner->GetNowEp(), Owner->GetMaxEp());
    // A new board measures the shield against the hit points.
    board.ResetShieldBar(Owner->GetNowSp(), Owner->GetMaxHp());
    board.ResetBuffList(Owner->GetBuffs());
    board.SetRoleType(Owner->GetObjRoleType());
    board.SetObjMustType(Owner->GetObjMustCardType());
    // Comes after ResetHpBar, because without hit points that call runs Reset, which turns the
    // seat icons off.
    board.SetNowPlayerIndex(Owner->GetPlayerIndex());
}

// Without a board the wish is stored as given. With one it is narrowed by IsShowHp: true for an
// object that hides its hit points ends as false.
void NameBoardEx::SetVisible(bool visible) {
    mVisible = visible;
    if (!mBoard) return;
    mVisible = visible && Owner->IsShowHp();
    mBoard->GetNode().SetActive(mVisible);
}

// Reads the present height of the mount point, not mHeadInfoHeight; gives 0 without an owner, as
// after RemoveSelf, or without that point.
float NameBoardEx::GetHeadHeight() const {
    const Ref<Node> head = Owner ? Owner->GetMountPoint(MountPoint::HpBar) : nullptr;
    return head ? head->Position().y : 0;
}

// Calls of the object that its board passes on to the screen.

void NameBoardEx::ResetHpBar(std::uint64_t now, std::uint64_t max) {
    if (mBoard) mBoard->ResetHpBar(now, max);
}
void NameBoardEx::ResetSpBar(std::uint64_t now, std::uint64_t max) {
    if (mBoard) mBoard->ResetShieldBar(now, max);
}
void NameBoardEx::ResetEpBar(int now, int max) {
    if (mBoard) mBoard->ResetEnergyPoint(now, max);
}
// Passed on by reference, since the board may empty the caller's list; without a board the list
// stays as it is.
void NameBoardEx::ResetBuffList(BuffLists& buffs) {
    if (mBoard) mBoard->ResetBuffList(buffs);
}
void NameBoardEx::SetObjMustType(int type) {
    if (mBoard) mBoard->SetObjMustType(type);
}
void NameBoardEx::SetSkillName(const std::string& name, int milliseconds) {
    if (mBoard) mBoard->SetSkillName(name, milliseconds);
}
void NameBoardEx::SetBuffEffectIcon(int icon, int milliseconds) {
    if (mBoard) mBoard->SetBuffEffectIcon(icon, milliseconds);
}
void NameBoardEx::SetMissionDesc(const std::string& text, int milliseconds) {
    if (mBoard) mBoard->SetMissionDesc(text, milliseconds);
}
void NameBoardEx::ResetRestraintIcon(int type) {
    if (mBoard) mBoard->ResetRestraintIcon(type);
}
void NameBoardEx::SetObjTypeIconState(int state) {
    if (mBoard) mBoard->SetObjTypeIconState(state);
}
void NameBoardEx::SetPreDamageValue(int kind, float rate) {
    if (mBoard) mBoard->SetPreDamageValue(kind, rate);
}

}  // namespace client
