#pragma once

#include "client/objects/HeadBoard.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
}

namespace client {

class NameBoard;
class ObjBaseEx;

/// Gives a scene object its board. Boards come from a pool, a while after they were asked for; what the object hears
/// meanwhile reaches them with all that it knows of itself. Who has no name, or the blood type 1, needs none.
class NameBoardEx : public HeadBoard, public std::enable_shared_from_this<NameBoardEx> {
public:
    explicit NameBoardEx(ObjBaseEx& owner) : Owner(&owner) {}

    void InitByBase(float headHeight, engine::Color nameColor) override;
    void RemoveSelf() override;
    void OnMorphed() override;
    void SetVisible(bool visible) override;
    bool Visible() const override { return mVisible; }
    float GetHeadHeight() const override;

    void ResetHpBar(std::uint64_t now, std::uint64_t max) override;
    void ResetSpBar(std::uint64_t now, std::uint64_t max) override;
    void ResetEpBar(int now, int max) override;
    void ResetBuffList(BuffLists& buffs) override;
    void SetObjMustType(int type) override;
    void SetSkillName(const std::string& name, int milliseconds) override;
    void SetBuffEffectIcon(int icon, int milliseconds) override;
    void SetMissionDesc(const std::string& text, int milliseconds) override;
    void ResetRestraintIcon(int type) override;
    void SetObjTypeIconState(int state) override;
    void SetPreDamageValue(int kind, float rate) override;

private:
    void Create();
    void GiveBack();
    /// Takes a board that has arrived; false when it is of no use.
    bool Take(engine::Node& node);
    void OnNameBoardRefresh();

    /// Holds this. Null after RemoveSelf.
    ObjBaseEx* Owner;
    float mHeadInfoHeight = 0;
    engine::Ref<NameBoard> mBoard;
    engine::Ref<engine::Node> mNameBoardRoot;
    bool mVisible = false;
    /// A board that arrives for an older request goes back to the pool.
    int mRequest = 0;
};

}  // namespace client
