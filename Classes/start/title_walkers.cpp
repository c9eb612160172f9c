// The people who walk by on the title screen.
#include "engine/animation.h"
#include "engine/button.h"
#include "engine/platform.h"
#include "records/people_object.h"
#include "records/screen.h"
#include "start/login.h"

namespace {

constexpr float kScale = 1.5f;
constexpr int kMostWalkers = 10;
constexpr int kFramesPerWalker = 600;
constexpr int kLargeChance = 100; // one in so many frames
constexpr int kRareChance = 50;
constexpr int kLargeY = -160;
constexpr int kFrontZ = 480; // the lower, the nearer

constexpr int kLeft = 0; // People_Object::direction

// Between these they are seen.
struct Street
{
    // A walker is checked only against the edge it walks towards, so one that starts beyond the
    // other edge is not taken for gone.
    int left, right;
};
constexpr Street kStreet{-60, 859}, kFrontStreet{-200, 999};

// What a finger hits, around a walker's feet.
constexpr int kReachSide = 29, kReachDown = 29, kReachUp = 59;
constexpr engine::Size kTapSize{80, 120};

// Some characters stand still in the town; here everybody walks on.
void animate(People_Object& walker, PeopleState state)
{
    // Kept across setSprAnimation(), so the speed drawn in enterStreet() holds whatever that call
    // sets.
    int speed = walker.speed;
    walker.state = state;
    walker.setSprAnimation(0, walker.direction);
    walker.speed = speed;
}

void react(People_Object& walker)
{
    animate(walker, PEOPLE_REACT);
}

// Returns false once the walker is out of sight.
bool walk(People_Object& walker, Street street)
{
    bool seen = true;
    if (walker.state == PEOPLE_REACT) {
        // The walker stands still until the reaction has played through once.
        if (walker.player->getLoopCount() > 0) {
            animate(walker, PEOPLE_WALK);
        }
    } else if (walker.direction == kLeft) {
        // From 800 at speed 4, the 215th step reaches -60, which still counts as seen; the 216th
        // ends it.
        walker.screen_x -= walker.speed;
        seen = walker.screen_x >= street.left;
    } else {
        walker.screen_x += walker.speed;
        seen = walker.screen_x <= street.right;
    }
    return seen;
}

void place(People_Object& walker)
{
    walker.player->setPosition(float(walker.screen_x), float(walker.screen_y));
}

} // namespace

int gameLogin::walkerCount() const
{
    return int(people_objects_login.size());
}

// Runs one frame of the street: adds at most one small walker, moves everybody and recycles.
// Walkers out of sight are not removed but get a new character and a new start, so the lists only
// grow here.
void gameLogin::moveWalkers()
{
    if (walkerCount() < m_walkersWanted) {
        addWalker();
    }
    // The list stays filled after the first, since makeChara_temae() reuses that walker; the
    // chance only decides when it first comes.
    if (people_objects_login_temae.empty() && engine::randomBelow(kLargeChance) == 0) {
        addLargeWalker();
    }
    engine::Node* buttons = m_layout->child("Button_Login2");
    for (const auto& walker : people_objects_login) {
        if (!walk(*walker, kStreet)) {
            makeChara(*walker);
        }
        place(*walker);
        // The invisible button has to follow its walker, or taps would hit where he was.
        if (engine::Node* button = buttons ? buttons->child(walker->button_tag) : nullptr) {
            button->setPosition(walker->player->position());
        }
    }
    for (const auto& walker : people_objects_login_temae) {
        if (!walk(*walker, kFrontStreet)) {
            makeChara_temae(*walker);
        }
        place(*walker);
    }
    // With the initial 4 wanted, frames 599, 1199 and so on each add one, until 10 are wanted at
    // frame 3599.
    if (m_frame % kFramesPerWalker == kFramesPerWalker - 1 && m_walkersWanted < kMostWalkers) {
        ++m_walkersWanted;
    }
}

void gameLogin::addWalker()
{
    engine::Node* street = m_layout->child("Panel_chara");
    if (!street) {
        return;
    }
    auto& walker = people_objects_login.emplace_back(
        std::make_shared<People_Object>(0, 0, PEOPLE_WALKER, engine::randomBelow(10) + 2));
    walker->button_tag = m_walkerTag++;
    walker->player->setScale(kScale);
    street->add(walker->player);
    if (auto* buttons = m_layout->find<engine::Button>("Button_Login2")) {
        auto button = engine::make<engine::Button>("res/login/button_support.png");
        button->setOpacity(0);
        button->setSize(kTapSize);
        button->setAnchor(0.5f, g_windowHeightRate < 0.01f ? 0 : g_windowHeightRate / 3);
        button->setScaleY(2);
        // Captures the tag, not the walker; button_chara_Action() looks him up at the click.
        button->onClick([this, tag = walker->button_tag](engine::Widget&) { button_chara_Action(tag); });
        buttons->add(button, 0, walker->button_tag);
    }
    enterStreet(*walker);
}

void gameLogin::addLargeWalker()
{
    if (engine::Node* street = m_layout->child("Panel_chara_tamae")) {
        auto& walker =
            people_objects_login_temae.emplace_back(std::make_shared<People_Object>(0, 0, PEOPLE_WALKER, 1));
        street->add(walker->player);
        makeChara_temae(*walker);
    }
}

// Comes back as somebody else.
void gameLogin::makeChara(People_Object& walker)
{
    int id = engine::randomBelow(11);
    // Character 1 is not used here: 0 takes its share and comes up in 2 of 11 draws.
    walker.chara_id = id == 1 ? 0 : id;
    if (engine::randomBelow(kRareChance) == 0) {
        walker.chara_id = 12 + engine::randomBelow(20);
    }
    ss::ResourceManager::getInstance()->addData("res/human_ss5/chara_" + std::to_string(walker.chara_id) +
                                                ".ssbp");
    enterStreet(walker);
}

void gameLogin::enterStreet(People_Object& walker)
{
    walker.direction = engine::randomBelow(2);
    walker.screen_x = walker.direction == kLeft ? 800 : -60;
    walker.screen_y = 80 + engine::randomBelow(30);
    walker.speed = 1 + engine::randomBelow(4);
    // Direction and speed must be set by now: the animation depends on the one and animate()
    // preserves the other.
    animate(walker, PEOPLE_WALK);
    // A walker at y 80 gets 400 and one at 109 gets 371, so the lower one is drawn in front.
    walker.player->setZ(kFrontZ - walker.screen_y);
    engine::Node* buttons = m_layout->child("Button_Login2");
    if (engine::Node* button = buttons ? buttons->child(walker.button_tag) : nullptr) {
        button->setZ(kFrontZ - walker.screen_y);
    }
}

// From far outside, so that it takes a while to appear.
void gameLogin::makeChara_temae(People_Object& walker)
{
    int kind = 1 + engine::randomBelow(4);
    // Kind 4 is kept in one of ten draws, which makes it 1 in 40 overall; the others share the
    // rest evenly.
    if (kind == 4 && engine::randomBelow(10) != 0) {
        kind = 1 + engine::randomBelow(3);
    }
    walker.direction = engine::randomBelow(2);
    // At 2000 and speed 4 it takes 251 steps until x is 996, inside the 999 of kFrontStreet.
    int x = 2000 + engine::randomBelow(200);
    walker.screen_x = walker.direction == kLeft ? x : -x;
    walker.screen_y = kLargeY;
    walker.speed = 4 + engine::randomBelow(16);
    walker.state = PEOPLE_WALK;
    std::string name = "chara_big_" + std::to_string(kind);
    ss::ResourceManager::getInstance()->addData("res/human_ss5/" + name + ".ssbp");
    walker.player->setData(name);
    walker.player->play(walker.direction == kLeft ? "motion_dl/walk" : "motion_dr/walk");
    walker.player->setZ(kFrontZ - walker.screen_y);
}

void gameLogin::button_chara_Action(int tag)
{
    for (const auto& walker : people_objects_login) {
        // A walker who is already reacting is passed over, so a second tap does not restart him.
        if (walker->state == PEOPLE_WALK && walker->button_tag == tag) {
            react(*walker);
            return;
        }
    }
}

void gameLogin::touchWalkers(engine::Vec2 point)
{
    int x = int(point.x), y = int(point.y);
    for (const auto& walker : people_objects_login) {
        int dx = x - walker->screen_x, dy = y - walker->screen_y;
        // With feet at 400, 90 a touch hits from 371 to 429 across and from 61 to 149 up; the
        // first match in the list reacts alone.
        if (walker->state == PEOPLE_WALK && dx >= -kReachSide && dx <= kReachSide && dy >= -kReachDown &&
            dy <= kReachUp) {
            react(*walker);
            return;
        }
    }
}
