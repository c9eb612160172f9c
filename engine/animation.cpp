/*
 * Keeps animation data by name and plays clips from it. ResourceManager reads a file once and
 * shares the result; a Player looks up its data and clip in setData and again in play, and holds
 * on to both. Players enter a common list while they are on the stage, and advancePlayers moves
 * the frames of those in it that are not paused. Drawing changes no frame: it works out the pose
 * of each part at the current one and places it on that of its parent.
 */
#include "engine/animation.h"

#include "engine/animation_data.h"
#include "engine/canvas.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace ss {

// --- the store ------------------------------------------------------------------------------------------

namespace {

std::string_view plainName(std::string_view file)
{
    // Without a slash rfind gives npos, and npos + 1 is 0, so nothing is cut; without a dot the
    // whole name stays. "a/b.c.d" becomes "b.c".
    file.remove_prefix(file.rfind('/') + 1);
    return file.substr(0, file.rfind('.'));
}

} // namespace

struct ResourceManager::Store
{
    struct Entry
    {
        std::string file;
        // Null after dropUnused; the file name above is kept to read it again.
        std::shared_ptr<const AnimationData> data;
    };
    std::map<std::string, Entry, std::less<>> entries;
};

ResourceManager::ResourceManager() : m_store(std::make_unique<Store>()) {}
ResourceManager::~ResourceManager() = default;

ResourceManager* ResourceManager::getInstance()
{
    static ResourceManager shared;
    return &shared;
}

void ResourceManager::addData(std::string_view file, std::string_view name)
{
    const std::string key(name.empty() ? plainName(file) : name);
    // The first entry under a name stays, even if another file is given later; removeData makes
    // room for a new one.
    if (m_store->entries.contains(key)) {
        return;
    }
    // A missing file is not remembered: a download may bring it.
    if (auto data = readAnimationData(file)) {
        m_store->entries[key] = {std::string(file), std::move(data)};
    }
}

void ResourceManager::removeData(std::string_view name)
{
    if (const auto found = m_store->entries.find(name); found != m_store->entries.end()) {
        // Players that already hold the data keep it alive and play on.
        m_store->entries.erase(found);
    }
}

void ResourceManager::removeAllData()
{
    m_store->entries.clear();
}

void ResourceManager::dropUnused()
{
    for (auto& [name, entry] : m_store->entries) {
        // A count of 1 means that the store alone holds the data. The entry itself stays, so
        // data() can bring it back.
        if (entry.data.use_count() == 1) {
            entry.data = nullptr;
        }
    }
}

std::shared_ptr<const AnimationData> ResourceManager::data(std::string_view name) const
{
    const auto found = m_store->entries.find(name);
    if (found == m_store->entries.end()) {
        return nullptr;
    }
    auto& [file, data] = found->second;
    if (!data) {
        // Reads again what dropUnused let go. If that fails the entry stays null, and the next
        // request tries once more.
        data = readAnimationData(file);
    }
    return data;
}

// --- playing --------------------------------------------------------------------------------------------

namespace {

float between(float a, float b, float share)
{
    return a + (b - a) * share;
}

Pose poseAt(const Part& part, float frame)
{
    // The first key after the frame; this needs the keys sorted by frame. Before the first key its
    // pose holds, after the last key that one's. With keys at 10 and 20, frame 12.5 has a share of
    // 0.25. The search also makes sure that the two keys differ, so the division is never by 0.
    const auto next = std::upper_bound(part.keys.begin(), part.keys.end(), frame,
                                       [](float value, const Key& key) { return value < key.frame; });
    if (next == part.keys.begin() || next == part.keys.end()) {
        return part.keys.empty() ? Pose{} : next == part.keys.end() ? part.keys.back().pose : next->pose;
    }
    const Key& last = *std::prev(next);
    const float share = (frame - last.frame) / (next->frame - last.frame);
    const Pose &a = last.pose, &b = next->pose;
    return {{between(a.place.x, b.place.x, share), between(a.place.y, b.place.y, share)},
            between(a.rotation, b.rotation, share),
            {between(a.scale.x, b.scale.x, share), between(a.scale.y, b.scale.y, share)},
            between(a.opacity, b.opacity, share),
            a.visible};
}

engine::Transform transformOf(const Pose& pose)
{
    // Scales first, then turns, then moves. The angle is negated: a rotation of 90 with a scale of
    // 2 by 1 gives 0, -2, 1, 0 before the place.
    const float angle = -pose.rotation * std::numbers::pi_v<float> / 180;
    const float c = std::cos(angle), s = std::sin(angle);
    return {c * pose.scale.x, s * pose.scale.x, -s * pose.scale.y,
            c * pose.scale.y, pose.place.x,     pose.place.y};
}

std::vector<Player*>& playersOnStage()
{
    // Plain pointers that own nothing, which is why both onExit and the destructor take the player
    // out.
    static std::vector<Player*> players;
    return players;
}

} // namespace

struct Player::State
{
    ResourceManager* resources = nullptr;
    std::string dataName, animation;
    std::shared_ptr<const AnimationData> data;
    std::shared_ptr<const Clip> clip; // null: unknown, draws nothing
    double frame = 0;
    int loops = 0; // 0 = endless
    int loopCount = 0;
    int alpha = 255;
    bool playing = false;
    bool begins = false; // the first frame has not been seen yet
    bool skipsFrames = true;
    std::function<void(Player*)> onEnd;

    void findClip()
    {
        data = resources->data(dataName);
        clip = data ? data->find(animation) : nullptr;
    }
    int frames() const { return clip ? clip->frames : 0; }
    void move(double seconds);
};

// Moves on by the time given, over the clip's end as often as needed.
void Player::State::move(double seconds)
{
    constexpr double kRounding = 1e-6; // thirty thirtieths are a second
    if (!clip) {
        // Without a clip the playing ends at once and counts as at least one loop, so that whoever
        // waits for the end callback is not left waiting.
        loopCount = std::max(loops, 1);
        playing = false;
        return;
    }
    const double shown = std::floor(frame + kRounding);
    frame += seconds * clip->fps;
    if (!skipsFrames) {
        // At most one frame further, and the rest of the time is lost. At 30 frames a second, 0.1
        // seconds lead from frame 4 to 5 here, but to 7 with skipping.
        frame = std::min(frame, shown + 1);
    }
    // With 10 frames, going from 9 to 12 counts a loop and goes on at 2. After the last loop the
    // final frame stays in view.
    while (playing && frame + kRounding >= clip->frames) {
        ++loopCount;
        if (loops > 0 && loopCount >= loops) {
            loopCount = loops;
            frame = clip->frames - 1;
            playing = false;
        } else {
            // The rounding may end a loop slightly before its length, which would leave a frame
            // below 0.
            frame = std::max(0.0, frame - clip->frames);
        }
    }
}

Player::Player(ResourceManager* resources) : m_state(std::make_unique<State>())
{
    m_state->resources = resources ? resources : ResourceManager::getInstance();
}

Player::~Player()
{
    std::erase(playersOnStage(), this);
}

engine::Ref<Player> Player::create(ResourceManager* resources)
{
    return engine::make<Player>(resources);
}

void Player::setData(std::string_view name)
{
    m_state->dataName = name;
    m_state->findClip();
}

void Player::play(std::string_view animation, int loops, int startFrame)
{
    State& s = *m_state;
    s.animation = animation;
    s.findClip();
    s.loops = std::max(loops, 0);
    s.loopCount = 0;
    // Without a clip there are 0 frames, and the inner max keeps the range valid at 0 to 0.
    s.frame = std::clamp(startFrame, 0, std::max(s.frames() - 1, 0));
    s.playing = s.begins = true;
}

const std::string& Player::animationName() const
{
    return m_state->animation;
}

void Player::setLoop(int loops)
{
    m_state->loops = std::max(loops, 0);
}

int Player::getLoopCount() const
{
    return m_state->loopCount;
}

int Player::getFrameNo() const
{
    // The same rounding as in move(), so that 7.9999999 is reported as 8.
    return int(m_state->frame + 1e-6);
}

int Player::frameCount() const
{
    return m_state->frames();
}

void Player::stop()
{
    // The current frame stays in view, and the end callback is not called, as advance() returns
    // early from now on.
    m_state->playing = false;
}

void Player::setFrameSkipEnabled(bool on)
{
    m_state->skipsFrames = on;
}

void Player::setAlpha(int alpha)
{
    m_state->alpha = std::clamp(alpha, 0, 255);
}

void Player::setPlayEndCallback(std::function<void(Player*)> callback)
{
    m_state->onEnd = std::move(callback);
}

void Player::advance(double seconds)
{
    State& s = *m_state;
    if (!s.playing) {
        return;
    }
    if (s.begins) {
        s.begins = false;
        if (s.clip) {
            return; // the start frame is seen as well
        }
    }
    s.move(seconds);
    if (!s.playing) {
        const engine::Ref<Player> keep(this); // the callback may remove the player
        // A copy, so that the callback may set another one while it runs.
        if (const auto callback = s.onEnd) {
            callback(this);
        }
    }
}

void Player::onEnter()
{
    Node::onEnter();
    playersOnStage().push_back(this);
}

void Player::onExit()
{
    std::erase(playersOnStage(), this);
    Node::onExit();
}

void Player::draw(engine::Canvas& canvas)
{
    const State& s = *m_state;
    if (!s.clip || s.animation.empty()) {
        return;
    }
    const engine::Transform base =
        s.clip->flipX ? canvas.transform * engine::Transform{-1, 0, 0, 1, 0, 0} : canvas.transform;
    const float opacity = canvas.opacity * s.alpha / 255.0f;

    struct Placed
    {
        engine::Transform transform;
        float opacity;
    };
    // Entries have the same index as the parts, so a parent must stand before its children, and
    // hidden parts get an entry too. Their opacity of 0 passes on to their children, which hides
    // them as well.
    static std::vector<Placed> placed; // its room serves all players
    placed.clear();
    for (const Part& part : s.clip->parts) {
        const Pose pose = poseAt(part, float(s.frame));
        const Placed from = part.parent < 0 ? Placed{base, opacity} : placed[size_t(part.parent)];
        placed.push_back(
            {from.transform * transformOf(pose), pose.visible ? from.opacity * pose.opacity / 255 : 0});
        if (!part.texture || placed.back().opacity <= 0) {
            continue;
        }
        canvas.transform = placed.back().transform;
        canvas.opacity = placed.back().opacity;
        const engine::Size size{part.rect.width, part.rect.height};
        canvas.picture(*part.texture, part.rect,
                       {-part.anchor.x * size.width, -part.anchor.y * size.height, size.width, size.height},
                       part.flipX);
    }
}

void advancePlayers(double seconds)
{
    static std::vector<engine::Ref<Player>> players; // callbacks remove players
    // A copy, since callbacks may change the list during the loop. Players that enter meanwhile
    // wait for the next call, and those that have left are skipped by the check below.
    players.assign(playersOnStage().begin(), playersOnStage().end());
    for (const auto& player : players) {
        if (player->onStage() && !player->paused()) {
            player->advance(seconds);
        }
    }
    // Gives up the references but keeps the room; otherwise removed players would live on until
    // the next call.
    players.clear();
}

} // namespace ss
