#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "client/lua/ProxyLuaCall.h"
#include "engine/object/Component.h"
#include "engine/object/Types.h"

namespace client {

class LuaBindIndex;

/// Tells the scripts what the player types into the input on the same object. The template binds the input's events to
/// the operations. The last argument of each call is true only for the first one, which gives the text at the start.
class LuaInputForwarder : public engine::Component {
public:
    std::string funcName;
    /// The function for the end of editing; empty: `funcName`.
    std::string endEditorFuncName;
    /// The text that was seen last.
    std::string oldStr;

    /// The present text.
    std::string GetPlaceholder() const;
    void EndEditor(std::string str);

    /// The text may be a password.
    static void DescribeProperties(engine::PropertyList<LuaInputForwarder>& list) {
        list.Hide<&LuaInputForwarder::oldStr>();
    }

protected:
    void OnCreate() override;
    /// True when the text is a new one.
    bool Remember(const std::string& str);
    virtual void Tell(ProxyLuaCall& call, const std::string& function, const std::string& str, bool isStart) = 0;

    ProxyLuaCall mFunction, mEndFunction;

private:
    BOOST_DESCRIBE_CLASS(LuaInputForwarder, (Component), (funcName, endEditorFuncName, oldStr, EndEditor), (), ())
};

/// funcName(text, isStart), at the start and when the text is submitted
class LuaInputBinding : public LuaInputForwarder {
public:
    // Script functions that check the characters of names and of chat lines.
    std::string checkNameBoxFuncName;
    std::string checkChatBoxFuncName;

    void ChangeStr(std::string str) { Remember(str); }
    void Limitwords();
    /// Asks a script function whether a character may be typed; false without one.
    static bool CheckInputBox(char32_t ch, const std::string& funcName);

protected:
    void OnCreate() override;
    void Tell(ProxyLuaCall& call, const std::string& function, const std::string& str, bool isStart) override;

private:
    BOOST_DESCRIBE_CLASS(LuaInputBinding, (LuaInputForwarder),
                         (checkNameBoxFuncName, checkChatBoxFuncName, ChangeStr, Limitwords), (), ())
};

/// funcName(cell, text, isStart), at the start and with every change
class LuaInputBindingCellIndex : public LuaInputForwarder {
public:
    engine::Ref<LuaBindIndex> bindIndex;

    /// Counted from 0; -1 outside of a list.
    int GetBindCellIndex() const;
    void ChangeStr(std::string str);

protected:
    void Tell(ProxyLuaCall& call, const std::string& function, const std::string& str, bool isStart) override;

private:
    BOOST_DESCRIBE_CLASS(LuaInputBindingCellIndex, (LuaInputForwarder), (bindIndex, GetBindCellIndex, ChangeStr), (),
                         ())
};

}  // namespace client
