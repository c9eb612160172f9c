/*
 * Picks what a random player touches and keeps a record of it. buttons() walks the running scene,
 * drops what a finger at the button's middle would miss, and counts the places it saw; choose()
 * then draws from that list and leans towards what it took less often. The draws share one seeded
 * generator, so an added, dropped or reordered draw changes the rest of a run. Moves are kept as
 * lines of text, which lastMoves() prints after the game's queues and the requests the server
 * received.
 */
#include "tests/whole/play/random_hand.h"

#include "engine/button.h"
#include "engine/director.h"
#include "engine/loop.h"
#include "records/build_object.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "widgets/window.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <iostream>
#include <set>
#include <span>
#include <typeinfo>

namespace {

constexpr std::size_t kLastMoves = 60, kLastRequests = 40, kLongestMember = 60;

// The result is a view into the vector, which must outlive it. A shorter vector is taken whole: 5
// moves with a limit of 60 give 5.
template <class T> std::span<const T> last(const std::vector<T>& all, std::size_t most)
{
    return std::span(all).last(std::min(all.size(), most));
}

std::string className(const engine::Node& node)
{
    int status = 0;
    // The demangled name is allocated with malloc, hence the free below. On failure it is null,
    // which gives "?" and which free accepts.
    char* name = abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, &status);
    const std::string text = name ? name : "?";
    std::free(name);
    return text;
}

// Where a button stands: in a dialog, in a window or in the town.
std::string placeOf(const engine::Node& button)
{
    // The way goes upwards from the button itself, so the nearest dialog or window names the
    // place.
    for (const engine::Node* node = &button; node; node = node->parent()) {
        if (const auto* dialog = dynamic_cast<const gameDialog*>(node)) {
            return "dialog " + std::to_string(dialog->m_type);
        }
        if (dynamic_cast<const gameWindow*>(node)) {
            return className(*node);
        }
    }
    // mydata is tested first because the last case reads through it.
    return !mydata                   ? "title"
           : gameScene::isVisiting() ? "visit"
                                     : "mode " + std::to_string(mydata->scene_mode);
}

void collect(engine::Node& node, std::vector<engine::Node*>& buttons)
{
    // A hidden node hides its children too, so the walk stops here, whatever they say of
    // themselves.
    if (!node.visible()) {
        return;
    }
    if (const auto* button = dynamic_cast<engine::Button*>(&node); button && button->touchable()) {
        buttons.push_back(&node);
    }
    for (const auto& child : node.children()) {
        collect(*child, buttons);
    }
}

} // namespace

long setting(const char* name, long otherwise)
{
    // Text that is no number counts as 0, not as the fallback.
    const char* text = std::getenv(name);
    return text ? std::atol(text) : otherwise;
}

RandomHand::RandomHand(long seed) : m_random(std::uint64_t(seed)) {}

engine::Vec2 RandomHand::middle(const engine::Node& node)
{
    return node.toStage({node.size().width / 2, node.size().height / 2});
}

bool RandomHand::isOnScreen(engine::Vec2 point)
{
    const engine::Size size = engine::director().visibleSize();
    return engine::Rect{0, 0, size.width, size.height}.contains(point);
}

std::vector<engine::Node*> RandomHand::buttons()
{
    std::vector<engine::Node*> buttons;
    if (engine::Node* scene = engine::director().runningScene()) {
        collect(*scene, buttons);
    }
    // A button can be visible and still lie under something else. It stays only if a touch at its
    // middle would land on that very widget.
    std::erase_if(buttons, [](engine::Node* button) {
        const engine::Vec2 place = middle(*button);
        return !isOnScreen(place) ||
               engine::touchTarget(place) != static_cast<engine::Widget*>(button->asWidget());
    });
    // The set counts a place once per call: three buttons in one dialog add 1, not 3.
    std::set<std::string> places;
    for (const engine::Node* button : buttons) {
        places.insert(placeOf(*button));
    }
    for (const std::string& place : places) {
        ++m_places[place];
    }
    return buttons;
}

// Draws three times, repeats allowed, and takes the least chosen; on a tie the earlier draw stays.
// With counts 4, 1 and 1 the second is taken and its count becomes 2. The list must not be empty,
// as below(0) would divide by zero.
engine::Node& RandomHand::choose(const std::vector<engine::Node*>& buttons)
{
    constexpr int kLooksAt = 3;
    engine::Node* chosen = nullptr;
    int* times = nullptr;
    for (int i = 0; i < kLooksAt; ++i) {
        engine::Node* button = buttons[std::size_t(below(int(buttons.size())))];
        // A new key starts at 0. The pointer kept to this count stays good while later draws
        // insert keys, because a std::map doesn't move its elements.
        int& before = m_chosen[placeOf(*button) + ' ' + std::string(button->name())];
        if (!times || before < *times) {
            chosen = button;
            times = &before;
        }
    }
    ++*times;
    return *chosen;
}

// Draws the kind first and one of that kind second: with 50 roads and 1 tower, the tower comes up
// half the time. There must be at least one building.
const Build_Object& RandomHand::oneOfAKind()
{
    std::map<int, std::vector<const Build_Object*>> kinds;
    for (const auto& object : build_objects) {
        kinds[object->object_id].push_back(object.get());
    }
    const auto& kind = std::next(kinds.begin(), below(int(kinds.size())))->second;
    return *kind[std::size_t(below(int(kind.size())))];
}

engine::Vec2 RandomHand::building()
{
    constexpr int kTries = 200;
    for (int i = 0; i < kTries && !build_objects.empty(); ++i) {
        const Build_Object& object = *build_objects[std::size_t(below(int(build_objects.size())))];
        const engine::Vec2 place = screenPointOf({object.grid_x, object.grid_y});
        // Keeps away from the edges of the screen. If 200 draws find no such building, or there
        // are none, any point will do.
        if (place.x > 60 && place.x < 740 && place.y > 60 && place.y < 420) {
            return place + engine::Vec2{0, kRoof};
        }
    }
    return anywhere();
}

void RandomHand::noteLine(std::string line)
{
    // Being set is enough, so PLAY_LOG=0 prints too. The flush at each line keeps the log whole if
    // the game crashes in the move that follows.
    if (std::getenv("PLAY_LOG")) {
        std::cout << line << std::endl;
    }
    m_moves.push_back(std::move(line));
}

std::string RandomHand::lastMoves(standin::Driver& game) const
{
    std::ostringstream out;
    if (mynetdata) {
        out << "mode " << mydata->scene_mode << ", step " << mydata->frame_step << ", dialogs "
            << mynetdata->dialog_count << ", queues " << mynetdata->game_state << mynetdata->menu_state;
        for (const QueuedRequest& request : picoobj) {
            out << ' ' << request.api;
        }
        out << '\n';
    }
    const auto received = game.server()->received();
    for (const standin::Received& request : last(received, kLastRequests)) {
        out << "# " << request.api << (request.repeated ? " again" : "");
        if (request.error != 0) {
            out << " refused with " << request.error;
        }
        for (const auto& [name, value] : request.members) {
            // Values are cut by bytes, so a character of several bytes may be split at the end.
            if (name != "uuid" && !name.starts_with("session_")) {
                out << ' ' << name << '=' << value.substr(0, kLongestMember);
            }
        }
        out << '\n';
    }
    for (const std::string& move : last(m_moves, kLastMoves)) {
        out << move << '\n';
    }
    return out.str();
}

void RandomHand::printPlaces() const
{
    std::cout << m_moves.size() << " moves\n";
    // These numbers count calls of buttons() that found the place, not taps made there.
    for (const auto& [place, times] : m_places) {
        std::cout << place << ": " << times << '\n';
    }
}
