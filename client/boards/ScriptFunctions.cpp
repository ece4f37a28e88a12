#include "client/boards/ScriptFunctions.h"

#include "client/boards/DamageBoardManager.h"
#include "client/boards/UIHintBoardManager.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaCall.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"

namespace client {

const HostTable WindowFunction = {
    "windowfunction",
    OnError::Raise,
    {
        // windowfunction.DamageShow(attacker, target, type, damage, damageType): over the target; see the table
        // "Styles" in DamageBoardManager.cpp
        {"DamageShow",
         [](std::uint64_t, std::uint64_t target, Strict<int> type, Strict<int> damage, Strict<int> damageType) {
             const ObjBaseEx* object = ObjManagerEx::Instance().GetObj(target);
             if (object && DamageBoardManager::Instace)
                 DamageBoardManager::Instace->LuaDamageShow(
                     {object->GetModelCenterPos(), target, type, damage, damageType});
         }},
        // windowfunction.DamageShow2(row, text): in the middle, as the row of "CombatText" says
        {"DamageShow2",
         [](int row, std::string text) {
             if (DamageBoardManager::Instace) DamageBoardManager::Instace->LuaDamageShow2(row, text);
         }},
        // windowfunction.TipShow(anything, text): the scripts show it themselves
        {"TipShow",
         [](StackValue, Strict<std::string> text) { LuaCall::Do(LuaFunc::UICommonTipsWindowFunction, text.value); }},
        // windowfunction.TipShow2(row, text, seconds): a hint as the row of "CombatText" says; the seconds, or -1,
        // count where that has an interval
        {"TipShow2",
         [](Strict<int> row, Strict<std::string> text, Strict<int> seconds) {
             if (UIHintBoardManager::Instace) UIHintBoardManager::Instace->PushInfoQuene(row, text, seconds);
         }},
    }};

}  // namespace client
