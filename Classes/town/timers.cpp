/*
 * Runs the town one frame at a time: refreshes the energy figures, gives buildings their turns,
 * collects old drops and writes the labels. A turn adds work and dirt to a building's counters and
 * raises an icon when one of them is full; that icon state then decides whether the building takes
 * further turns. Energy use and supply in shown_town link the parts, as a shortage stops the work
 * but not the dirt. On a visit nothing is produced, and turns only bring up dirt and the products
 * a friend's order asks for.
 */
#include "engine/platform.h"
#include "engine/sprite.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/effect_records.h"
#include "records/lessons.h"
#include "records/master_data.h"
#include "records/order_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/town_widgets.h"
#include "town/advice.h"
#include "town/event_factory.h"
#include "town/harvest.h"
#include "town/satisfaction.h"

#include <algorithm>

// The town's heartbeat: buildings work and get dirty, and the labels tell how the town does.

namespace {

// Spaces the turns and is also the time each turn adds, so an awake town keeps pace with the
// frames only while both use this one number.
constexpr int kRound = 30; // frames in which every building has its turn
constexpr int kBeat = 60;  // frames between counts of the satisfaction
constexpr int kUntended[] = {SUBCATEGORY_LAND, SUBCATEGORY_CITYHALL, SUBCATEGORY_CUSTOM_ZONE};
constexpr int kDropFrames = 50, kDropSpread = 30;
constexpr int kMostStamina = 999, kMostPower = 9999, kMostPopulation = 9'999'999;

// Products that the visited friend would like to get.
class FriendsWishes
{
public:
    FriendsWishes()
    {
        const MyNetData& net = *mynetdata;
        if (net.friend_order_mission && net.user_order_mission &&
            net.friend_order_mission->flg_friend_coop == 1 && visitsFriend()) {
            const FriendOrderMissionData& orders = *net.friend_order_mission;
            m_event = orders.searchCoopOrderMissionEventId();
            m_order = orders.searchCoopOrderMissionId();
            // The null pointer is the sign for no wishes, which any and have rely on. Otherwise it
            // points into mynetdata, so this object must not outlive those records; runBuildings
            // makes a new one with each Shift.
            m_orders = isOrderMissionDateEnable(m_event) ? &orders : nullptr;
        }
    }
    bool any() const { return m_orders != nullptr; }
    bool have(int product) const
    {
        if (!m_orders || !m_orders->isCanCoop(m_event, m_order, product)) {
            return false;
        }
        const auto order = std::find_if(master_order_mission.begin(), master_order_mission.end(),
                                        [&](const auto& row) { return row->order_mission_id == m_order; });
        if (order == master_order_mission.end()) {
            return false;
        }
        const auto products = (*order)->getProduction();
        return std::any_of(products.begin(), products.end(), [&](const picojson::value& row) {
            return columnInt(row, "production_id", -1) == product;
        });
    }

private:
    const FriendOrderMissionData* m_orders = nullptr;
    int m_event = -1, m_order = -1;
};

// One turn of a building.
class Shift
{
public:
    // Short of energy, progress is 0 and buildings stand still. Supply equal to use is still
    // enough.
    explicit Shift(bool visit)
        : m_visit(visit), m_working(!visit && tutorialDone()),
          m_progress(shown_town.energy_supply >= shown_town.energy_use ? kRound : 0)
    {
    }

    void take(Build_Object& object) const
    {
        // Has to come before the test of icon_state below, which turns away a building that still
        // carries the order icon.
        if (object.icon_state == ICON_ORDER && !m_wishes.any()) {
            object.setTexture_coinIcon(ICON_NONE, false); // he is no friend any more, or the orders are over
        }
        const int subcategory = searchImageBuildCategory(object.object_id);
        // A building with a coin or product icon gets no turn, so its work and dirt counters rest
        // until the icon is gone. A dirty one works on.
        if (object.build_type != BUILD_BUILDING || object.site_mission_id >= 0 ||
            (object.icon_state != ICON_NONE && object.icon_state != ICON_DIRTY) ||
            std::find(std::begin(kUntended), std::end(kUntended), subcategory) != std::end(kUntended)) {
            return;
        }
        const bool eventFactory = subcategory == SUBCATEGORY_PRODUCER;
        if (eventFactory || searchImageBuildCategoryType(object.object_id) == CATEGORY_FACTORY) {
            runFactory(object, eventFactory);
        } else {
            runBuilding(object);
        }
    }

private:
    void work(Build_Object& object) const
    {
        if (!m_working) {
            return;
        }
        object.work_frames += m_progress;
        object.dirt_frames += kRound;
        // A boost adds the same progress again, 60 frames instead of 30. The last boosted turn
        // counts in full even if fewer than 30 frames of it were left.
        if (object.boost_frames > 0) {
            object.work_frames += m_progress;
            object.boost_frames = std::max(object.boost_frames - kRound, 0);
        }
    }

    bool isReady(const Build_Object& object, int slot) const
    {
        return !m_visit && object.work_frames >= searchImageCreatetime(object.object_id, object.grade, slot);
    }

    void runBuilding(Build_Object& object) const
    {
        work(object);
        const bool powerPlant = searchImageElcMake(object.object_id, object.grade) > 0;
        if (!isReady(object, 0)) {
            checkDirt(object, powerPlant);
        } else if (powerPlant) {
            // A ready power plant raises no icon and leaves its count standing.
            return;
        } else if (searchImageCoinIn(object.object_id, object.grade, 0) <= 0) {
            // With no coins to pay out, the work starts over silently.
            object.work_frames = 0;
        } else {
            finish(object, ICON_COIN);
        }
    }

    void runFactory(Build_Object& object, bool eventFactory) const
    {
        // production_type counts from 1, the catalogue's slots from 0: type 3 reads slot 2. With
        // none chosen yet, this turn only picks the first and adds no work.
        if (object.production_type <= 0) {
            object.production_type = 1;
        } else {
            work(object);
        }
        const int slot = object.production_type - 1;
        const int product = searchImageBegi(object.object_id, object.grade, slot);
        if (isReady(object, slot)) {
            object.product_icon = eventFactory ? eventProductOf(object) : product;
            finish(object, eventFactory ? ICON_EVENT_PRODUCT : ICON_PRODUCT);
        } else if (m_visit && m_wishes.have(product)) {
            object.product_icon = product;
            raise(object, ICON_ORDER);
        } else {
            checkDirt(object, eventFactory);
        }
    }

    void checkDirt(Build_Object& object, bool staysClean) const
    {
        // An interval of 0 means no dirt at all; finish sets it, so dirt can follow once something
        // has been produced.
        if (object.icon_state == ICON_DIRTY || object.dirt_interval == 0 ||
            object.dirt_frames < object.dirt_interval || object.clean_count >= kMostCleanings) {
            return;
        }
        // The wait starts over whatever comes next, so a building that stays clean has its next
        // chance only after another whole interval.
        object.dirt_frames = 0;
        if (staysClean) {
            return;
        }
        if (m_visit) {
            raise(object, ICON_DIRTY);
        } else if (searchImageCleanProb(object.object_id, object.grade) > engine::random31() % 10000) {
            raise(object, ICON_DIRTY);
            game_cont->user_build_setclean(object.instance_id, gameScene::add_time(0));
        }
    }

    static void finish(Build_Object& object, IconState state)
    {
        raise(object, state);
        object.dirt_frames = 0;
        object.dirt_interval = kDirtInterval;
    }

    static void raise(Build_Object& object, IconState state)
    {
        // Outside play mode the icon stays hidden, but the state is passed on all the same.
        object.setTexture_coinIcon(state, mydata->scene_mode == SCENE_PLAY);
    }

    bool m_visit, m_working;
    int m_progress; // in frames
    FriendsWishes m_wishes;
};

// While the town wakes up all have a turn with every frame: what was nearly ready is ready when it shows.
void runBuildings(bool visit)
{
    const Shift shift(visit);
    const bool rounds = mydata->townIsAwake();
    // Awake, frame 65 starts at 5 and serves buildings 5, 35, 65 and so on, a thirtieth of the
    // list per frame. Otherwise it starts at 0 and takes them all.
    const std::size_t first = rounds ? std::size_t(mydata->frame_step % kRound) : 0;
    for (std::size_t i = first; i < build_objects.size(); i += rounds ? kRound : 1) {
        shift.take(*build_objects[i]);
    }
}

// Whatever lies about comes in by itself after a while.
void pickUpDrops(gameScene& town)
{
    for (std::size_t i = 0; i < item_effect_objects.size();) {
        item_effect_Object& drop = *item_effect_objects[i];
        // The limit is thrown anew on each check, between 50 and 79: no drop goes before age 50,
        // and none stays beyond 79.
        if (++drop.age < kDropFrames + engine::random31() % kDropSpread) {
            ++i;
            continue;
        }
        // The index means this drop only until the erase below, so it has to be collected first.
        town.auto_itemget(int(i));
        drop.sprite->removeFromParent();
        item_effect_objects.erase(item_effect_objects.begin() + std::ptrdiff_t(i));
        i = 0;
    }
}

void show(engine::Text* label, const std::string& text)
{
    if (label) {
        label->setText(text);
    }
}

void showStatus(const gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    const MyNetData& net = *mynetdata;
    show(widgets.Text_Stamina,
         formatNumber(net.stamina, kMostStamina) + "/" + formatNumber(net.max_stamina, kMostStamina));
    // Counts down to the next recovery: with 300 seconds per point and 100 gone since the last,
    // 200 are shown. Full stamina has nothing to count.
    show(widgets.Text_Stamina_time,
         net.stamina >= net.max_stamina
             ? "--:--:--"
             : getStringTime_t(net.recovery_stamina_second - (net.server_time - net.stamina_recovered_at)));
    // Despite its name this label shows the population.
    show(widgets.xxchild_Text_userName, formatNumber(shown_town.population, kMostPopulation));
    show(widgets.Text_Coin, getFormatedCoinStr());
}

} // namespace

void gameScene::check_building_data()
{
    const bool awake = mydata->townIsAwake();
    // Counted before the buildings run, because Shift weighs it against the supply.
    if (!awake || mydata->frame_step % kRound == 0) {
        shown_town.energy_use = getBuildElcUse();
    }
    if (!awake) {
        shown_town.energy_supply = getBuildElcMake();
    }
    runBuildings(isVisit());

    if (!isVisit() && awake && mydata->frame_step % kBeat == 0) {
        if (lesson().waits != FOR_FAREWELL) {
            const Satisfaction satisfaction = countSatisfaction(*this);
            if (reportSatisfaction(satisfaction)) {
                offerAdvice(*this, satisfaction);
            }
        }
        // Comes after the buildings' turns, so a new supply takes effect with the next frame.
        // Every beat of 60 is also a multiple of 30, so the use in the label below was counted in
        // this same call.
        shown_town.energy_supply = getBuildElcMake();
        show(widgets->Text_Clystal, getFormatedCrystalSmallStr());
        show(widgets->Text_Electricity, formatNumber(shown_town.energy_use, kMostPower) + "/" +
                                            formatNumber(shown_town.energy_supply, kMostPower));
    }
    pickUpDrops(*this);
    showStatus(*this);
}
