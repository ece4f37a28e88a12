/*
 * Run plays a line with the present parameters; Save writes the speed as a line record, but only
 * under a name.
 */
#include "client/tools/checks/LineTool.h"

#include "engine/base/Log.h"

namespace client {

void LineTool::Run() {
    tm->PlayLine(Parameter(), {});
}

void LineTool::Save() {
    if (!HasName(saveName, "名字不能为空  saveName = null")) return;
    engine::LogInfo("----Save----");
    Write(TrackRecord::Line, {.speed = speed});
}

}  // namespace client
