#pragma once

#include <memory>
#include <set>
#include <string>

#include "client/lua/LuaDLLEx.h"
#include "engine/base/Format.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
}

namespace client {

class LuaBindData;

/// The formatStr of a node cannot be filled.
class WrongFormat : public engine::FormatError {
public:
    using FormatError::FormatError;
};

/// The text with a line break for every backslash and "n" that a template or script wrote out.
std::string WithLineBreaks(std::string_view text);

/// Passes values that scripts push for one binding node on to the object. Lives as long as the scripts may change the
/// property, and releases its assets when it ends.
class BaseBinding : public std::enable_shared_from_this<BaseBinding> {
public:
    explicit BaseBinding(LuaBindData& node);
    virtual ~BaseBinding() = default;
    BaseBinding(const BaseBinding&) = delete;
    BaseBinding& operator=(const BaseBinding&) = delete;

    virtual void DoChange(const ScriptScalar& value) = 0;
    /// The name of the binding in the log.
    virtual std::string ClassName() const = 0;

    int Guid() const { return mGuid; }
    /// Counts from 1000; no guid is ever reused.
    static int GetNextGuid();
    const std::string& PropertyName() const { return mPropertyName; }
    const std::string& LuaValuePath() const { return mLuaValuePath; }
    const std::string& FormatStr() const { return mFormatStr; }
    /// The further values of the node. A part of one blank stands for the empty text too.
    std::set<std::string> SubValues() const;
    engine::Ref<engine::Node> GetGameObj() const { return mObject; }
    /// Tells the author of the window which property of which node cannot take its value.
    void LogRefusal() const;
    /// Set once it has asked for its object to be shown.
    bool isShowed = false;
    /// The batch of changes that gave the last value; 0 before the first.
    int batch = 0;

    // How a value is read. What is no number counts as 0, what is no "True" or "False" as false; only GetValueString
    // and GetValue follow the format of the node.

    /// The value as text under the format; empty when an expression in it has no value.
    std::string GetValueString(const ScriptScalar& value) const;
    /// The value itself, or the result of a format that begins with "#"; other formats are ignored. They may hold
    /// expressions: see ExpressionHelper.
    ScriptScalar GetValue(const ScriptScalar& value) const;
    static int GetValueInt(const ScriptScalar& value);
    static float GetValueFloat(const ScriptScalar& value);
    static bool GetValueBoolen(const ScriptScalar& value);
    /// "True", "2.5", "1E+20" or the text itself. Numbers have at most 15 digits.
    static std::string TextOf(const ScriptScalar& value);
    /// The value as an argument of a format.
    static engine::FormatArgument ArgumentOf(const ScriptScalar& value);

protected:
    /// Tells the author of the window which node has the property but not the component for it.
    void LogNoComponent() const;

private:
    int mGuid;
    std::string mPropertyName;
    std::string mLuaValuePath;
    std::string mSubValue;
    std::string mFormatStr;
    engine::Ref<engine::Node> mObject;
};

}  // namespace client
