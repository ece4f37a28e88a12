#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/math/Types.h"

namespace client {

class ObjBaseEx;
struct BuffLists;

/// The board over the head of one scene object: bars, icons and short texts. The object keeps the values and tells of
/// each change; a board that comes later asks it for them.
class HeadBoard {
public:
    /// Gives each object that needs one its board. Until somebody sets it, objects have none.
    static inline std::function<std::shared_ptr<HeadBoard>(ObjBaseEx& owner)> Make;

    virtual ~HeadBoard() = default;

    /// Called for a new board, and again when its owner comes back to life.
    virtual void InitByBase(float headHeight, engine::Color nameColor) = 0;
    virtual void RemoveSelf() = 0;
    /// Called when its owner has got another model, and the head over which it hung is gone.
    virtual void OnMorphed() = 0;

    /// The board stays hidden while its owner's IsShowHp() is off.
    virtual void SetVisible(bool visible) = 0;
    virtual bool Visible() const = 0;
    /// The height of the owner's head in the world.
    virtual float GetHeadHeight() const = 0;

    virtual void ResetHpBar(std::uint64_t now, std::uint64_t max) = 0;
    virtual void ResetSpBar(std::uint64_t now, std::uint64_t max) = 0;
    virtual void ResetEpBar(int now, int max) = 0;
    /// May empty the lists: who is dead has no buffs.
    virtual void ResetBuffList(BuffLists& buffs) = 0;
    virtual void SetObjMustType(int type) = 0;

    // For so many milliseconds.

    virtual void SetSkillName(const std::string& name, int milliseconds) = 0;
    virtual void SetBuffEffectIcon(int icon, int milliseconds) = 0;
    virtual void SetMissionDesc(const std::string& text, int milliseconds) = 0;

    virtual void ResetRestraintIcon(int type) = 0;
    virtual void SetObjTypeIconState(int state) = 0;
    /// Previews the damage of a hit (0) or of a cure (1), as a share of all hit points; any other kind ends the
    /// preview.
    virtual void SetPreDamageValue(int kind, float rate) = 0;

    /// Fights hide the boards of whoever does not take part.
    bool bFightHide = false;
};

}  // namespace client
