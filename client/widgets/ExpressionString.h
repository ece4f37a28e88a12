#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "client/lua/LuaDLLEx.h"
#include "client/ui/binding/TargetBindingProperty.h"
#include "client/widgets/ArrivingValues.h"

namespace client {

/// Writes several values, with the expressions in their format, into a member of a component. It does so once all of
/// them have come, and again with each new one.
class ExpressionString : public engine::Component {
public:
    int NeedCount = 0;
    /// The format of the values. Empty: the first value is the format of the others.
    std::string Format;
    TargetBindingProperty Target;

    void SetValue(int index, const ScriptScalar& value);

private:
    std::optional<std::string> Text() const;
    void Write(const std::string& result);
    /// False for a target that is set by its name.
    bool WriteTyped(const std::string& result);

    ArrivingValues<ScriptScalar> list;

    BOOST_DESCRIBE_CLASS(ExpressionString, (Component), (NeedCount, Format, Target), (), ())
};

}  // namespace client
