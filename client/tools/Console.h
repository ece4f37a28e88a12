#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/tools/CandidateList.h"
#include "client/tools/Command.h"
#include "client/tools/ConsoleCommands.h"
#include "client/tools/ConsoleLog.h"
#include "client/tools/GmForm.h"
#include "client/tools/LogWindow.h"
#include "engine/gui/GuiStyle.h"
#include "engine/input/Input.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace client {

/// The developers' console: a window that slides down over the game, with a log and a line for commands.
///
///     Console::AddCommand("SPIN", [](const std::string& degrees) { … }, "Turns the ship");
///     Console::LogInfo("42 ships are at sea");
///
/// A typed line is a GM command ("**", "##" or "!!", see GMCommand), or begins with the name of a command. There is one
/// console, which lives on the node of the developers' overlay.
class Console : public engine::Component {
public:
    static inline engine::Ref<Console> singleton;
    /// Whether the buttons of the GM commands are shown.
    static inline bool gmShow = false;

    static void Log(const std::string& text);
    static void Log(const std::string& text, engine::Color color);
    /// The colour as six hexadecimal digits.
    static void Log(const std::string& text, const std::string& color);
    static void LogInfo(const std::string& text);
    static void LogWarning(const std::string& text);
    static void LogError(const std::string& text);
    static void Clear();

    /// Refuses a name that exists, in whatever letter case.
    static void AddCommand(Command command);
    /// Takes what makes a Command: a name, a handler, and perhaps a help text or a function that prints one.
    template <class Handler, class... Help>
    static void AddCommand(std::string name, Handler handler, Help... help) {
        AddCommand(Command(std::move(name), std::move(handler), std::move(help)...));
    }
    /// Logs an error when it does.
    static bool CommandExists(const std::string& name);
    static void RemoveCommand(const std::string& name);
    /// Prints the names of all commands.
    static void ListCommands();

    /// Opens the window, or closes it.
    static void Show();

    /// Runs a typed line.
    void PrintInput(std::string line);
    void BasePrint(const std::string& text);
    void BasePrint(const std::string& text, engine::Color color);
    void BasePrint(const std::string& text, const std::string& color);
    static std::string ColorToHex(engine::Color color);
    /// "true", "1" and "yes", or their opposites.
    static std::optional<bool> StringToBool(const std::string& text);

    /// Puts the text cursor behind the line that is being typed.
    void SetCursorPos() { mMovesCursor = true; }
    /// The line that is being typed.
    const std::string& GMInputText() const { return inputText; }
    void SetGMInputText(std::string text) { inputText = std::move(text); }
    /// Completions of the line, or the lines typed before.
    const std::vector<std::string>& Candidates() const { return candidates; }
    int SelectedCandidate() const { return selectedCandidate; }
    /// Typed lines, the last one first.
    const std::vector<std::string>& History() const { return history; }
    int SelectedHistory() const { return selectedHistory; }
    const std::string& Errortext() const { return errortext; }
    /// The GM command that was chosen last: what it does, and the names of its parameters.
    std::string GmDesc() const { return mGmForm.Desc(); }
    std::vector<std::string> GmContent() const { return mGmForm.Content(); }

    /// The log, with colour tags.
    const std::string& Text() const { return mLog.Text(); }

    /// The speed of the sliding window, in pixels a second.
    float fadeSpeed = 500;
    bool helpEnabled = true;
    /// The list of candidates scrolls when there are more.
    int numHelpCommandsToShow = 5;
    float helpWindowWidth = 200;
    /// Opens and closes the window. `Key::None` leaves no window.
    engine::Key consoleKey = engine::Key('\\');
    /// The skin of the whole GUI, once the console was drawn.
    std::shared_ptr<engine::GuiSkin> skin;
    bool dontDestroyOnLoad = false;

protected:
    void OnCreate() override;
    void OnGui() override;
    void OnDisable() override;
    void OnQuit() override;

private:
    void LoadHistory();
    void SaveHistory() const;
    void RunLine(const std::string& line);

    engine::Routine Slide(bool isOpening);
    void ShowWindow();
    void ShowSendButton();
    void ShowCandidates();
    void HearKeys();
    void HearEditingKey(engine::Key key);
    /// Moves by one among the lines typed before, or among the candidates.
    void MoveSelection(int step);
    void FindCandidates();
    void ShowHelp(const std::string& preferred);
    void ShowHistory();

    std::vector<Command> consoleCommands;
    std::vector<std::string> candidates;
    int selectedCandidate = 0;
    std::vector<std::string> history;
    int selectedHistory = 0;
    std::string inputText;
    /// The line is one that was typed before, and `lastText` has the same text.
    bool inHistory = false;
    std::string lastText;
    /// The list shows the lines typed before, while no command fits.
    bool isShowHistory = false;
    /// The next pass moves the cursor to the end of the line.
    bool mMovesCursor = false;
    std::string errortext;

    ConsoleLog mLog;
    LogWindow mWindow;
    CandidateList mCandidateList;
    GmForm mGmForm;
    std::optional<ConsoleCommands> mOwnCommands;

    BOOST_DESCRIBE_CLASS(Console, (Component),
                         (singleton, gmShow, fadeSpeed, helpEnabled, numHelpCommandsToShow, helpWindowWidth, consoleKey,
                          skin, dontDestroyOnLoad),
                         (), (inputText, candidates, selectedCandidate, history, selectedHistory, errortext))
};

}  // namespace client
