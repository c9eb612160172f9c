/*
 * Asks wouldStarve() whether a deed would leave the town short of power, or shorter than it
 * already is. The fixture gives the catalogue figures small enough to add up in the head, and a
 * case names the town, what goes and what comes. Each is played in three scene modes, because the
 * other objects may then lie in another list, and the answer must stay the same.
 */
#include "town_test.h"

namespace {

class Power : public TownTest
{
protected:
    enum { ROD = 60 };

    void SetUp() override
    {
        TownTest::SetUp();
        entry(ROD, BUILD_BUILDING, 1, SUBCATEGORY_CUSTOM_ZONE, 9);
        // The rod adds half to the energy: a plant of 4 gives 6 with it.
        table("master_central_object", R"([{"object_id": 60, "rate_type": "energy", "rate": 50}])");
        buildingImageDataMap[PLANT]->object_supply_energy = {4};
        // The need by grade. One plant just carries a house of grade 2, 4 against 4, but none of
        // grade 3.
        buildingImageDataMap[HOUSE]->object_consume_energy = {3, 4, 5};
        buildingImageDataMap[HOUSE]->max_level = 3;
    }
    void TearDown() override
    {
        // These lists outlive a test, so what was parked in them must not reach the next one.
        tmpstock_objects.clear();
        building_objects.clear();
        TownTest::TearDown();
    }
};

TEST_F(Power, NoDeedMayMakeItShortOrShorter)
{
    constexpr int kNone = -1;
    struct Case
    {
        const char* name;
        std::vector<int> town;
        // A house that rises both goes and comes: it leaves at its old grade and returns at the
        // new one.
        int going; // place in it
        int coming, grade;
        bool starves;
    };
    // Two houses need 6, which plant and rod just give; without the rod only 4 are left. A town
    // already short is judged by the gap: a tree or a house less passes, another house does not.
    for (const Case& c : {Case{"one more house", {PLANT, HOUSE}, kNone, HOUSE, 1, true},
                          {"a tree", {PLANT, HOUSE}, kNone, TREE, 1, false},
                          {"a house rises", {PLANT, HOUSE}, 1, HOUSE, 2, false},
                          {"a house rises too far", {PLANT, HOUSE}, 1, HOUSE, 3, true},
                          {"the only plant", {PLANT, HOUSE}, 0, 0, 0, true},
                          {"one of two plants", {PLANT, PLANT, HOUSE}, 0, 0, 0, false},
                          {"the rod on the hall", {PLANT, ROD, HOUSE, HOUSE}, 1, 0, 0, true},
                          {"short already: a tree", {HOUSE}, kNone, TREE, 1, false},
                          {"short already: a house less", {HOUSE, HOUSE}, 0, 0, 0, false},
                          {"short already: a house more", {HOUSE}, kNone, HOUSE, 1, true}}) {
        for (const SceneMode mode : {SCENE_PLAY, SCENE_STOCK_LIST, SCENE_STOCK_PLACE}) {
            SCOPED_TRACE(c.name);
            mydata->scene_mode = mode;
            build_objects.clear();
            tmpstock_objects.clear();
            building_objects.clear();
            // All the others are parked, or come back.
            auto& others = mode == SCENE_STOCK_LIST ? tmpstock_objects : building_objects;
            std::vector<Build_Object*> going;
            for (int i = 0; i < int(c.town.size()); ++i) {
                Build_Object& object = put(c.town[std::size_t(i)], 3 * i, 0);
                if (i == c.going) {
                    going.push_back(&object);
                } else if (mode != SCENE_PLAY) {
                    // Kept in the other list first, because takeObjectOut() gives up the town's
                    // share and the object would end with it.
                    others.push_back(build_objects.back());
                    m_town->takeObjectOut(object);
                }
            }
            m_town->setAllRoadGraphics();
            EXPECT_EQ(m_town->wouldStarve(going, c.coming, c.grade), c.starves) << mode;
        }
    }
}

} // namespace
