/*
 * Follows one plain strike by the clock: fighter 1 runs from 30 to 38 in 0.3 seconds, hits by
 * 0.56, reports HitOver by 0.76, is home by 1.16, and nothing more is told afterwards.
 */
#include "tests/client/fight/FightStage.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Strikes = FightStage;

TEST_F(Strikes, RunHitAndReturn) {
    Strike();
    Pass(0.3f);
    EXPECT_NEAR(PlaceOf(1).x, 38, 0.001f);
    EXPECT_THAT(Calls(), IsEmpty());
    Pass(0.26f);
    EXPECT_THAT(Calls(), ElementsAre("FightCellOnHit 1 40 30 0.1 0 0"));
    EXPECT_EQ(StateOf(2), "Hurt");
    Pass(0.2f);
    EXPECT_THAT(Calls(), ElementsAre("HitOver 1"));
    Pass(0.4f);
    EXPECT_EQ(PlaceOf(1), glm::vec3(30, 0, 30));
    EXPECT_THAT(Calls(), ElementsAre("OnCastOver 1"));
    Pass(2);
    EXPECT_THAT(Calls(), IsEmpty());
    EXPECT_THAT(Lines(), IsEmpty());
}

}  // namespace
