#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/object/Component.h"

namespace engine {
class WidgetGrid;
class WidgetInput;
class WidgetLabel;
class WidgetProgressBar;
}  // namespace engine

namespace client {

class Console;

/// The codes of Event_SetGMEvent: the part of the console's state that the window shall show, or what it shall do.
enum class GmEvent : std::uint64_t {
    Candidates = 1,
    Line,
    History,
    HistoryLine,  ///< the chosen line of those typed before
    Candidate,    ///< the chosen candidate
    Focus,
    Error,
    HideTips,
    Close,
    ChosenCommand
};

/// The window "UI/Gm/GM", which mirrors the developers' console for whoever has only a touch screen. Without a console
/// it stays empty.
class Gmlogic : public engine::Component {
public:
    // From the template.

    /// The log.
    engine::Ref<engine::WidgetLabel> input;
    /// The line that is typed.
    engine::Ref<engine::WidgetInput> gminput;
    /// Has a row for each thing that could complete the line, or for each line typed before.
    engine::Ref<engine::WidgetGrid> TipGrid;
    engine::Ref<engine::WidgetProgressBar> TipScrollBar;
    engine::Ref<engine::Node> Container;
    // Labels for the GM command that is chosen in the console: what it does, and its first parameter.
    engine::Ref<engine::WidgetLabel> inputTips;
    engine::Ref<engine::WidgetLabel> GmContent;

    // Called by the line's change and submit events of the template.

    void ChangeStr(const std::string& text);
    void EndEditor(const std::string& text) { oldStr = text; }
    /// The text of their last call.
    const std::string& inputGmStr() const { return oldStr; }

    /// Moves the typed line into the log.
    void OnSetGMText();
    /// Takes a GmEvent. Other codes do nothing.
    void OnSetGMEvent(std::uint64_t code);
    /// Fills the rows, and makes those that are missing.
    void SetGrid(engine::WidgetGrid& grid, const std::vector<std::string>& texts);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void Log(const std::string& line);
    void ShowLine();
    void ShowChosenCommand();

    engine::Ref<Console> console;
    std::string oldStr;
    int selectedHistory = 0;
    int selectedCandidate = 0;
    bool isShowCandidate = false;
    bool isNeedClose = false;

    BOOST_DESCRIBE_CLASS(Gmlogic, (Component),
                         (input, gminput, TipGrid, TipScrollBar, Container, inputTips, GmContent, ChangeStr, EndEditor),
                         (), (console, oldStr, selectedHistory, selectedCandidate, isShowCandidate, isNeedClose))
};

}  // namespace client
