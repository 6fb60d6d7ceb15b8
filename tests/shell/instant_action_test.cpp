// Instant action: what the page shows is what flies, and what is there the next time.
#include "shell/screens/instant_action.h"

#include "core/base/text.h"
#include "gamedata/gear_database.h"
#include "shell/navigation.h"
#include "shell/page_test.h"
#include "shell/shell_app.h"

class InstantActionTest : public PageTest
{ };

TEST_F(InstantActionTest, ABattleIsPutTogetherAndFought)
{
    Open(Action_splash_all_singles);
    Play(R"(
        click splash_instant_action.enter
        expect text ia_pilot_0.sw.name "Jem Carter"
        wait 100
        shot instant.png
    )");
}
