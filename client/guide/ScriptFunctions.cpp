#include "client/guide/ScriptFunctions.h"

#include "client/guide/GuideNodeManager.h"
#include "client/lua/HostTable.h"

namespace client {
namespace {

/// Passes its arguments on to the tutorial of the present windows.
template <auto Operation, class = decltype(Operation)>
struct Guide;
template <auto Operation, class... Arguments>
struct Guide<Operation, void (GuideNodeManager::*)(Arguments...)> {
    void operator()(Arguments... arguments) const { ((*GuideNodeManager::Instance()).*Operation)(arguments...); }
};

}  // namespace

const HostTable GuideFunctions = {
    "EngineFunction",
    OnError::Raise,
    {
        // EngineFunction.ShowGuidNode(control, cell, stepId, hideFinger): GuidOnClickNext(control, delay) comes when it
        // is pressed, GuidMarkFalse(false) when there is no such control. The cell is -1 outside of lists.
        {"ShowGuidNode", Quiet, Guide<&GuideNodeManager::ShowGuidNode>()},
        // EngineFunction.ShowGuidTip(): what stands on the guide root, without the dark
        {"ShowGuidTip", Quiet, Guide<&GuideNodeManager::ShowGuidTip>()},
        // EngineFunction.ShowImageGuide(): its pages of pictures
        {"ShowImageGuide", Quiet, Guide<&GuideNodeManager::ShowImageGuide>()},
        // EngineFunction.CloseGuidCell(): the control is back, the dark stays for the next step
        {"CloseGuidCell", Quiet, Guide<&GuideNodeManager::CloseGuidNode>()},
        // EngineFunction.ExcuteGuidBtn(): the same, after what a click on the control does
        {"ExcuteGuidBtn", Quiet, Guide<&GuideNodeManager::ExcuteGuidBtn>()},
        // EngineFunction.CloseGuidNode(): the tutorial ends
        {"CloseGuidNode", Quiet, Guide<&GuideNodeManager::ClearData>()},
        // EngineFunction.CloseSubGuidNode(control): its further hint goes
        {"CloseSubGuidNode", Quiet, Guide<&GuideNodeManager::CloseSubGuidNode>()},
        // EngineFunction.SetNodeDic(control, shown): from now on, also when its window comes later
        {"SetNodeDic", Quiet, Guide<&GuideNodeManager::SetNodeDic>()},
        // EngineFunction.SetNodeActiveTrue(control, shown)
        {"SetNodeActiveTrue", Quiet, Guide<&GuideNodeManager::SetNodeActiveTrue>()},
    },
    /*isLiteral=*/true};

}  // namespace client
