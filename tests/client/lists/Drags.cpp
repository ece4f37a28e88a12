#include "client/lists/OnDrapMap.h"
#include "engine/object/World.h"
#include "engine/run/Loop.h"

using namespace client;
using namespace engine;

namespace {

TEST(Drags, TheMapKeepsWhatItsLimitsLeave) {
    Loop loop;
    const auto near = NewNode("Near"), far = NewNode("Far");
    near->SetLocalPosition({1, 2, 3});
    const auto map = NewNode("Map")->Add<OnDrapMap>();
    map->targetXPercent = 1;
    map->drapDatas = {{near, 1}, {nullptr, 1}, {far, 0.5f}};
    loop.Step(0.1f);
    ASSERT_EQ(OnDrapMap::Instance, map);

    struct Case {
        float x, y;
        glm::vec3 near;
    };
    // The vertical way goes on until 0.4 of it is 5, and moves the layers by 0.4 of itself.
    for (const auto& [x, y, place] : {Case{25, 0, {21, 2, 3}},
                                      {-10, 5, {11, 4, 3}},
                                      {-100, 100, {-19, 7, 3}},
                                      {NAN, 1, {-19, 7, 3}},
                                      {0, -100, {-19, -3, 3}}}) {
        map->OnDrapMapOperation(x, y);
        EXPECT_NEAR(glm::distance(near->LocalPosition(), place), 0, 0.0001f) << x << " " << y;
    }
    EXPECT_NEAR(far->LocalPosition().x, -10, 0.0001f);
    map->ResetPos();
    EXPECT_EQ(near->LocalPosition(), glm::vec3(1, 2, 3));
    EXPECT_EQ(far->LocalPosition(), glm::vec3(0));
    EXPECT_EQ(map->curXDis, 0);
}

}  // namespace
