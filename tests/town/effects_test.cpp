/*
 * Starts town effects in pools of fixed size and steps them with moveEffect until they end. A
 * visible sprite means that its place in the pool is taken; when the effect is over the sprite is
 * hidden and the place can be used again. The pools are globals, so SetUp fills them and TearDown
 * empties them around every test. Some effects also touch the player's figures, as the flying
 * coins do with the pending ones.
 */
#include "engine/text.h"
#include "records/effect_records.h"
#include "records/items.h"
#include "records/player_records.h"
#include "records/session.h"
#include "scene/town_widgets.h"
#include "town/effect_pool.h"
#include "town_test.h"

namespace {

class EffectsTest : public TownTest
{
protected:
    void SetUp() override
    {
        TownTest::SetUp();
        fill(effect_Objects, 15, *m_town->fieldLayer);
        fill(effect_Objects2, 15, *m_town->fieldLayer);
        fill(effect_Objects_c, 15, *m_town->fieldLayer);
        fill(effect_Objects_stamina_recover, 15, *m_town->fieldLayer);
        fill(effect_Objects_s, 40, *m_town);
    }
    void TearDown() override
    {
        // The pools and action_data outlive the fixture; what stayed in them would be found by the
        // next test.
        for (auto* pool : {&effect_Objects, &effect_Objects2, &effect_Objects_c,
                           &effect_Objects_stamina_recover, &effect_Objects_s}) {
            pool->clear();
        }
        action_data.clear();
        TownTest::TearDown();
    }
    static void fill(OwnedList<effect_Object>& pool, int count, engine::Node& parent)
    {
        for (int i = 0; i < count; ++i) {
            // The pool owns the effect while the parent node shows its sprite, so both have to
            // know it.
            parent.add(pool.emplace_back(std::make_unique<effect_Object>(0, 0, 0))->sprite);
        }
    }
    static int running(const OwnedList<effect_Object>& pool, int type = -1)
    {
        // A type below 0 counts the visible effects of every type.
        return int(std::count_if(pool.begin(), pool.end(), [&](const auto& effect) {
            return effect->sprite->visible() && (type < 0 || effect->type == type);
        }));
    }
    void move(int count)
    {
        for (int i = 0; i < count; ++i) {
            m_town->moveEffect();
        }
    }
};

TEST_F(EffectsTest, EachTypeLastsItsTime)
{
    for (const auto& [type, frames] : {std::array{11, 14}, {13, 14}, {17, 29}, {18, 24}, {99, 14}}) {
        // The result is the place taken. It is 0 in each round, because the effect of the round
        // before has ended and freed it.
        EXPECT_EQ(m_town->setEffectSingle(type, 0, 0, 0, 0, 2), 0);
        move(frames - 1);
        EXPECT_EQ(running(effect_Objects), 1) << type;
        EXPECT_EQ(running(effect_Objects2), 1) << type;
        move(1);
        EXPECT_EQ(running(effect_Objects), 0) << type;
    }
}

TEST_F(EffectsTest, UsedUpPoolsShowNothingMore)
{
    // This start does not shift the places given out below: they still run from 0 to 14. The
    // sixteenth request gets -1 instead of pushing out a running effect.
    startEffect(effect_Objects, EFFECT_PUT, 0, 0);
    for (int i = 0; i < 15; ++i) {
        EXPECT_EQ(m_town->setEffectSingle(EFFECT_PUT, i, 0, 0, 0, 1), i);
    }
    EXPECT_EQ(m_town->setEffectSingle(EFFECT_PUT, 0, 0, 0, 0, 1), -1);
    EXPECT_EQ(m_town->setEffectProduct(0, 0, 1, 0, 5, false), -1);
    EXPECT_EQ(m_town->setEffectEventPoint(0, 0, 0, false), -1);
}

TEST_F(EffectsTest, HarvestedCoinsFlyToTheCounter)
{
    m_town->widgets->Text_Coin = m_town->add(engine::make<engine::Text>("0"));
    m_town->widgets->Text_Coin->setPosition(700, 460);
    mynetdata->coin_pending = 120;
    m_town->setEffect(18, 0, 0, 0, 0, 100, 100, 120, 25);
    EXPECT_EQ(running(effect_Objects_s, EFFECT_FLYING_COIN), 5);
    // The first coin carries the whole 120 and the second nothing, so the sum does not grow with
    // the number of coins shown.
    EXPECT_EQ(effect_Objects_s[0]->carried_amount, 120);
    EXPECT_EQ(effect_Objects_s[1]->carried_amount, 0);
    EXPECT_EQ(effect_Objects_c[0]->labels[1]->text(), "+120");

    move(10);
    // After ten moves the first coin is at frame 11 and the fifth at frame 3, eight frames behind.
    EXPECT_EQ(effect_Objects_s[0]->frame, 11);
    EXPECT_EQ(effect_Objects_s[4]->frame, 3); // waited for the others
    EXPECT_GT(effect_Objects_s[0]->y, 110);   // straight up at first
    EXPECT_LT(effect_Objects_s[0]->x, 110);
    int flight = 10;
    // A pending step other than 0 tells that the coins have landed. The bound of 300 ends the loop
    // should that not happen; flight includes the ten moves made above.
    for (; mynetdata->coin_pending_step == 0 && flight < 300; ++flight) {
        move(1);
    }
    EXPECT_LT(flight, 120);
    EXPECT_EQ(running(effect_Objects_s, EFFECT_COIN_SHINE), 1);
    move(60);
    EXPECT_EQ(running(effect_Objects_s), 0);
    EXPECT_EQ(running(effect_Objects_c), 0);
}

TEST_F(EffectsTest, ActionsEarnPointsForTheCityHall)
{
    // Two records share action 3, worth 0 and 7. The expected 7 shows that the first match does
    // not settle it.
    for (const auto& [id, points] : {std::pair{3, 0}, {3, 7}}) {
        auto& action = *action_data.emplace_back(std::make_unique<ACTION_DATA>());
        action.action_id = id;
        action.cityhall_point = points;
    }
    // Action 4 has no record and earns 0. Below -1 the number itself gives the points, so -30
    // earns 30, while -1 earns none. Three of the five are worth something, hence three texts and
    // three flights.
    for (const auto& [action, points] : {std::pair{3, 7}, {4, 0}, {-1, 0}, {-2, 2}, {-30, 30}}) {
        m_town->setEffectCentralPoint(0, 0, 0, 0, action);
        EXPECT_EQ(cityhallPointsOf(action), points) << action;
    }
    EXPECT_EQ(running(effect_Objects_c, EFFECT_CITYHALL_TEXT), 3);
    EXPECT_EQ(running(effect_Objects_s, EFFECT_CITYHALL_FLIGHT), 3);
    // Passing true takes the texts of this type off the screen.
    m_town->SetVisibleEffectObject_C(true, EFFECT_CITYHALL_TEXT);
    EXPECT_EQ(running(effect_Objects_c), 0);
}

TEST_F(EffectsTest, ADropLiesOnItsCell)
{
    item_effect_Object crystal(ITEM_CRYSTAL, 2, 1, 1);
    // Cell 2, 1 gives (2 - 1) * 36 = 36 across and (2 + 1) * 18 = 54 up.
    EXPECT_EQ(crystal.x, 36);
    EXPECT_EQ(crystal.y, 54);
}

} // namespace
