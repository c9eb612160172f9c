// Lays out towns: a net of streets around the city hall and blocks of four by four cells between them.
#include "standin/server/world.h"

#include <algorithm>
#include <array>
#include <set>

namespace standin {

namespace {

constexpr int kHallX = 22, kHallY = 12;           // the city hall always stands here,
// First cell of that block: it covers x 21 to 24 and y 11 to 14, with streets at x 20 and 25 and
// at y 10 and 15.
constexpr int kHallBlockX = 21, kHallBlockY = 11; // in the middle of its own block
constexpr int kPitch = 5;                         // a street every five cells
constexpr int kFieldMin = -100, kFieldSize = 200;

// Ground that may be built on. Cells start Closed, so whatever the survey did not open stays
// unusable, and so does anything outside the field of -100 to 99.
class Land
{
public:
    void open(int x, int y) { set(x, y, Free); }
    void take(int x, int y, int width, int height)
    {
        // Walks the rectangle row by row with a single counter; with a width of 3, i = 4 is the
        // second cell of the second row.
        for (int i = 0; i < width * height; ++i) {
            set(x + i % width, y + i / width, Closed);
        }
    }
    bool isFree(int x, int y, int width = 1, int height = 1) const
    {
        for (int i = 0; i < width * height; ++i) {
            // Bounds are tested before the index is used, and a single cell outside or not Free
            // refuses the whole rectangle.
            int cx = x + i % width - kFieldMin, cy = y + i / width - kFieldMin;
            if (cx < 0 || cy < 0 || cx >= kFieldSize || cy >= kFieldSize ||
                m_cells[static_cast<size_t>(cx * kFieldSize + cy)] != Free) {
                return false;
            }
        }
        return true;
    }

private:
    enum Cell : char { Closed, Free };
    void set(int x, int y, Cell cell)
    {
        int cx = x - kFieldMin, cy = y - kFieldMin;
        if (cx >= 0 && cy >= 0 && cx < kFieldSize && cy < kFieldSize) {
            m_cells[static_cast<size_t>(cx * kFieldSize + cy)] = cell;
        }
    }
    std::array<Cell, kFieldSize * kFieldSize> m_cells{};
};

// Comparing the remainder with 0 also works left of and below the hall, where it may be negative:
// x = 15 gives -5 % 5 == 0, a street.
bool isStreet(int x, int y)
{
    return (x - kHallBlockX + 1) % kPitch == 0 || (y - kHallBlockY + 1) % kPitch == 0;
}

// Plans one town, in one run(): the survey fills m_land and m_cells, the choice fills m_choice,
// and the builders then take cells from m_land as they add to m_buildings. Chance comes from
// m_random alone, which starts from the plan's seed.
class Planner
{
public:
    Planner(const World& world, const TownPlan& plan) : m_world(world), m_plan(plan), m_random(plan.seed) {}

    std::vector<Building> run()
    {
        surveyLand();
        chooseObjects();
        if (m_plan.objects == 0) {
            openingStreet();
            return std::move(m_buildings);
        }
        // Streets go first: they set m_reach, which bounds the blocks, and their number is read
        // from m_buildings before any house is in it.
        buildStreets();
        buildBlocks();
        return std::move(m_buildings);
    }

private:
    void surveyLand()
    {
        const Master& master = m_world.master;
        for (const Row& row : master.table("master_map_grid")) {
            Site site{row.number("map_id"), row.number("area_id"), row.number("site_id")};
            if (site.map_id == m_plan.mapId &&
                std::find(m_plan.sites.begin(), m_plan.sites.end(), site) != m_plan.sites.end()) {
                int x = row.number("grid_x"), y = row.number("grid_y");
                m_land.open(x, y);
                // Kept as a list too, so that buildStreets() need not search the whole field.
                m_cells.push_back({x, y});
            }
        }
        // Reserving waits until the sites are open, since open() would free a taken cell again.
        reserve(m_plan.hallObject, kHallX, kHallY);
        for (const Row& row : master.table("master_key_object")) {
            reserve(row.number("object_id"), row.number("x"), row.number("y"));
        }
        for (const Row& row : master.table("master_event_layout")) {
            if (row.number("map_id") == m_plan.mapId) {
                int size = row.text("layout_type") == "event_object" ? 4 : 2;
                m_land.take(row.number("x"), row.number("y"), size, size);
            }
        }
    }

    void reserve(int objectId, int x, int y)
    {
        // An object that the tables do not know reserves nothing.
        if (const ObjectInfo* info = m_world.master.object(objectId)) {
            m_land.take(x, y, info->width, info->height);
        }
    }

    void chooseObjects()
    {
        for (const auto& [id, info] : m_world.master.objects()) {
            // On sale, within the city's level and of a category from 1 to 7, which is also the
            // index into m_choice. The objects come by rising id, so front() of a list is its
            // lowest id.
            if (info.shopId != 0 && info.cityLevel <= m_plan.cityLevel && info.category >= 1 &&
                info.category <= 7) {
                m_choice[static_cast<size_t>(info.category)].push_back(&info);
            }
        }
    }

    // Takes the ground and adds the building in one step, so that both stay in agreement. The
    // caller checks the room beforehand. The reference holds until the next place(), which may
    // move the list.
    Building& place(const ObjectInfo& info, int x, int y)
    {
        m_land.take(x, y, info.width, info.height);
        Building& building = m_buildings.emplace_back();
        building.object_id = info.id;
        building.x = x;
        building.y = y;
        building.buiid_at = m_world.date(m_world.now() - 86400);
        return building;
    }

    // A beginner's town: one street, which the buildings of the first lessons will stand along.
    void openingStreet()
    {
        // The street row is 11 + 4 = 15, next to the hall's block. At most 16 pieces are laid,
        // fewer where a cell is not free, and none without a road to choose.
        constexpr int kFirst = 12, kLast = 27, kStreetY = kHallBlockY + 4;
        for (int x = kFirst; x <= kLast && !m_choice[6].empty(); ++x) {
            if (m_land.isFree(x, kStreetY)) {
                place(*m_choice[6].front(), x, kStreetY);
            }
        }
    }

    void buildStreets()
    {
        // Without a road m_reach stays 0, and buildBlocks() then finds no block besides the
        // hall's.
        if (m_choice[6].empty()) {
            return;
        }
        // Small towns keep to the streets around the blocks in use.
        int reach = m_plan.radius;
        if (m_plan.objects < 1000) {
            // Shrinks while the next smaller square of blocks, counted four objects to a block,
            // exceeds the plan. For 90 objects and radius 4: 49 * 4 and 25 * 4 are too many, 9 * 4
            // is not, so the reach becomes 2.
            while (reach > 1 && (2 * reach - 1) * (2 * reach - 1) * 4 > m_plan.objects) {
                --reach;
            }
        }
        m_reach = reach;
        int last = reach * kPitch + kPitch - 1;
        for (auto [x, y] : m_cells) {
            int dx = x - kHallBlockX, dy = y - kHallBlockY;
            // The limits include the street on the outer side of the last blocks. With reach 1 the
            // offsets run from -6 to 9, and streets lie at -6, -1, 4 and 9.
            bool near = std::min(dx, dy) >= -reach * kPitch - 1 && std::max(dx, dy) <= last;
            if (near && isStreet(x, y) && m_land.isFree(x, y)) {
                place(*m_choice[6].front(), x, y);
            }
        }
    }

    void buildBlocks()
    {
        // Homes, shops, works and services take turns from the city hall outwards.
        static constexpr int kThemes[] = {1, 2, 3, 1, 4, 2, 7, 1, 3, 2, 5, 1, 4, 2};
        std::vector<std::pair<int, int>> blocks;
        for (int bx = -m_reach; bx <= m_reach; ++bx) {
            for (int by = -m_reach; by <= m_reach; ++by) {
                if (bx != 0 || by != 0) { // the city hall's own
                    blocks.push_back({bx, by});
                }
            }
        }
        // Sorts by ring first, then by |bx + by| within it: (1, -1) gives 100, (1, 0) gives 101
        // and (1, 1) gives 102. Equal ones keep the order of the loops above, as the sort is
        // stable.
        auto distance = [](auto b) {
            return std::max(std::abs(b.first), std::abs(b.second)) * 100 + std::abs(b.first + b.second);
        };
        std::stable_sort(blocks.begin(), blocks.end(),
                         [&](auto a, auto b) { return distance(a) < distance(b); });

        int streets = static_cast<int>(m_buildings.size());
        // From 1000 objects on, the streets count towards the number: 1500 with 400 street cells
        // leaves 1100. Below that, just what placeOne() sets is counted.
        int wanted = m_plan.objects >= 1000 ? m_plan.objects - streets : m_plan.objects;
        size_t turn = m_plan.seed - 1;
        for (auto [bx, by] : blocks) {
            if (wanted <= 0) {
                break;
            }
            int left = kHallBlockX + bx * kPitch, bottom = kHallBlockY + by * kPitch;
            m_inBlock.clear();
            int count = m_plan.objects >= 1000 ? 16 : 2;
            for (int i = 0; i < count && wanted > 0; ++i) {
                // A large town gives a block one theme for all its tries; a small one moves on to
                // the next theme with each of its two tries.
                int theme = kThemes[(m_plan.objects >= 1000 ? turn : turn + static_cast<size_t>(i)) %
                                    std::size(kThemes)];
                // A failed try leaves wanted alone but still uses up one of the block's tries.
                if (placeOne(theme, left, bottom)) {
                    --wanted;
                }
            }
            turn += m_plan.objects >= 1000 ? 1 : static_cast<size_t>(count);
            decorate(left, bottom, m_plan.objects >= 1000 ? 16 : 5, wanted);
        }
    }

    bool placeOne(int theme, int left, int bottom)
    {
        unsigned room = 0; // a bit for each free cell of the block
        for (int cell = 0; cell < 16; ++cell) {
            // Bit 0 is the block's first cell and bit 4 the first of its second row.
            room |= unsigned(m_land.isFree(left + cell % 4, bottom + cell / 4)) << cell;
        }
        const auto& choice = m_choice[static_cast<size_t>(theme)];
        for (size_t tries = 0; tries < choice.size() && room != 0; ++tries) {
            // m_next lives on from block to block, so the objects of a theme take turns through
            // the town. Rejected ones move it on too, and the limit on tries shows each candidate
            // once.
            const ObjectInfo& info = *choice[m_next[static_cast<size_t>(theme)]++ % choice.size()];
            if (m_inBlock.contains(info.id)) {
                continue;
            }
            unsigned ground = 0;
            for (int cell = 0; cell < 16; ++cell) {
                // The object's outline at the block's first cell: 2 by 2 sets bits 0, 1, 4 and 5,
                // which is 0x33.
                ground |= unsigned(cell % 4 < info.width && cell / 4 < info.height) << cell;
            }
            for (int cell = 0; cell < 16; ++cell) {
                int x = left + cell % 4, y = bottom + cell / 4;
                // Needed besides the mask: shifted to cell 3, an outline two cells wide would run
                // on into bit 4, the start of the next row.
                bool inside = cell % 4 + info.width <= 4 && cell / 4 + info.height <= 4;
                if (inside && (room >> cell & ground) == ground) {
                    Building& building = place(info, x, y);
                    m_inBlock.insert(info.id);
                    building.direction = static_cast<int>(m_random() % 2);
                    // City level 23 gives 4, cut to 3 if maxLevel is 3, so the grade is drawn from
                    // 1 to 3. The lower bound of 1 keeps the % below from dividing by 0.
                    auto grades = static_cast<unsigned>(std::clamp(m_plan.cityLevel / 5, 1, info.maxLevel));
                    building.grade = 1 + static_cast<int>(m_random() % grades);
                    if (info.isPlant()) { // power for all the rest
                        building.grade = std::min(1 + m_plan.cityLevel / 5, info.maxLevel);
                    }
                    // Comes after the grade is settled, because the times are looked up by it.
                    giveState(building, info);
                    return true;
                }
            }
        }
        return false;
    }

    // A pond or a fountain where there is room, then one ornament of a kind; trees and flowers fill the rest.
    void decorate(int left, int bottom, int most, int& wanted)
    {
        const bool dense = m_plan.objects >= 1000;
        // Two by two goes first; single cells would otherwise break up the room it needs.
        for (int size = 2; size >= 1; --size) {
            for (int cell = 0; cell < 16 && most > 0 && (!dense || wanted > 0); ++cell) {
                const int x = left + cell % 4, y = bottom + cell / 4;
                const bool inside = cell % 4 + size <= 4 && cell / 4 + size <= 4;
                // ornament() is asked only where the size fits, since it marks its choice as used
                // in this block.
                const ObjectInfo* info = inside && m_land.isFree(x, y, size, size) ? ornament(size) : nullptr;
                if (info) {
                    place(*info, x, y);
                    --most;
                    // Subtracts 1 in a large town, where ornaments count towards the plan, and 0
                    // in a small one.
                    wanted -= dense;
                }
            }
        }
    }

    const ObjectInfo* ornament(int size)
    {
        constexpr int kGreen = 14; // subcategory of what grows
        std::vector<const ObjectInfo*> fits;
        for (const ObjectInfo* info : m_choice[5]) {
            const bool grows = size == 1 && info->subcategory == kGreen;
            if (info->width == size && info->height == size && (grows || !m_inBlock.contains(info->id))) {
                // What grows gets six tickets and may come again in the same block; other
                // ornaments get one and come once. One green and two others make 8 tickets, 6 of
                // them green.
                fits.insert(fits.end(), grows ? 6 : 1, info);
            }
        }
        if (fits.empty()) {
            return nullptr;
        }
        const ObjectInfo* chosen = fits[m_random() % fits.size()];
        m_inBlock.insert(chosen->id);
        return chosen;
    }

    // Some have something to collect, some are at work, one here and there is dirty or broken.
    void giveState(Building& building, const ObjectInfo& info)
    {
        if (info.isPlant() || info.isDecoration()) {
            return;
        }
        int64_t now = m_world.now();
        Row grade = m_world.master.grade(info.id, building.grade);
        // A factory's time is read from the production column and stored in product_time; the rest
        // use the collection pair. A missing grade row gives a period of 0, which means ready now.
        int period = info.isFactory() ? grade.number("object_production1_time")
                                      : grade.number("object_collection_time");
        auto& ready = info.isFactory() ? building.product_time : building.collection_time;
        // Goes round in six: 0, 2 and 4 were ready 60 ago, 1, 3 and 5 are halfway through their
        // period. Of the latter, 3 also has a clean_at in the past and 5 has flg_repair set.
        int turn = m_states++ % 6;
        ready = m_world.date(turn % 2 == 0 ? now - 60 : now + period / 2);
        if (turn == 3) {
            building.clean_at = m_world.date(now - 300);
        } else if (turn == 5) {
            building.flg_repair = 1;
        }
    }

    // World and plan are held by reference and must outlive the planner. m_choice likewise points
    // into the world's master objects.
    const World& m_world;
    const TownPlan& m_plan;
    std::mt19937 m_random;
    Land m_land;
    std::vector<std::pair<int, int>> m_cells;
    std::array<std::vector<const ObjectInfo*>, 8> m_choice;
    // One running position for each category, counted up without end and reduced by % on use.
    std::array<size_t, 8> m_next{};
    std::set<int> m_inBlock; // objects of the block under way
    int m_reach = 0, m_states = 0;
    std::vector<Building> m_buildings;
};

} // namespace

std::vector<Building> planTown(const World& world, const TownPlan& plan)
{
    return Planner(world, plan).run();
}

} // namespace standin
