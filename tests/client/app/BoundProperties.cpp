/*
 * Checks that the properties described in the reference page are exactly those that the bind
 * manager knows, once everything is registered.
 */
#include <gmock/gmock.h>

#include <regex>
#include <set>

#include "client/app/Registration.h"
#include "client/ui/binding/LuaBindManager.h"
#include "engine/base/Files.h"

/// After a change of the rows, tools/make-property-reference writes the page anew.
TEST(BoundProperties, AreThoseOfTheReferenceForAuthors) {
    client::RegisterEverything();
    const std::string page = engine::ReadFile("docs/properties.md").value();
    // A row needs a line break before it, so one on the very first line would not count.
    const std::regex row(R"(\n- `(\w+)`: )");
    std::set<std::string> described;
    for (std::sregex_iterator found(page.begin(), page.end(), row), end; found != end; ++found)
        described.insert((*found)[1]);
    EXPECT_EQ(described, client::LuaBindManager::Properties());
}
