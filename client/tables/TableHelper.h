#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "client/tables/FightActionData.h"
#include "client/tables/FightResource.h"
#include "client/tables/Records.h"
#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
class WidgetSprite;
}  // namespace engine

namespace client {

/// Lookups derived from the tables.
namespace TableHelper {

/// Parses the fight actions, for the lookups below. To be called after each load of the tables.
void InitDictionary();
/// Whether fight actions know that state of an animator.
bool IsFightAniState(const std::string& name);
// Both return null for an unknown name.
std::shared_ptr<const FightActionRecord> GetFightActionRecord(const std::string& name);
/// The assistant's part of an action is found by its name with "Assist" behind it.
std::shared_ptr<const FightActionData> GetFightActionData(const std::string& name);
/// The assets of all actions whose name contains the text. Attacks have a "0" behind it. Good until the next call,
/// which fills the same object.
const FightResource& GetFightResource(std::string_view acName);

int GetSkillUpgradingValue(const SkillUpgradingRecord& row, int level);

/// "FF8000"; white for an unknown colour.
std::string GetColorString(int id);
/// Empty for an unknown text.
std::string GetDictionaryInfo(int id);

// Both change nothing for an unknown icon.
void SetSpriteIconId(engine::Ref<engine::WidgetSprite> sprite, int iconId);
/// The round form of the icon.
void SetCicleSpriteIconId(engine::Ref<engine::WidgetSprite> sprite, int iconId);

}  // namespace TableHelper

namespace TTF {

/// A text of the game. Empty for an unknown one, after an error line that also names the place in the window that
/// asked.
std::optional<std::string> getLocalText(int id, engine::Ref<engine::Node> place = nullptr);
/// Without transparency; white, after an error line, for an unknown colour.
engine::Color GetTableColor(int id);

}  // namespace TTF

namespace GameUtils {

/// With its transparency; white for an unknown colour.
engine::Color GetTableColor(int id);

}  // namespace GameUtils
}  // namespace client
