#pragma once

#include "engine/node.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

// The sprite-animation player.
namespace ss {

struct AnimationData;

// The shared store of animation files.
class ResourceManager
{
public:
    ResourceManager();
    ~ResourceManager();
    static ResourceManager* getInstance();
    // The data's name is the file's without folder and ending, unless given. Adding again costs nothing.
    void addData(std::string_view file, std::string_view name = {});
    void removeData(std::string_view name); // playing players go on
    void removeAllData();
    void dropUnused(); // what nobody plays is read anew when it is next wanted
    std::shared_ptr<const AnimationData> data(std::string_view name) const;

private:
    struct Store;
    std::unique_ptr<Store> m_store;
};

// Plays one animation of one data file, in real time at the clip's own frame rate. Children, anchor,
// opacity and the rest are those of a node. What is unknown draws nothing, but still "finishes".
class Player : public engine::Node
{
public:
    explicit Player(ResourceManager* resources = nullptr);
    ~Player() override;
    static engine::Ref<Player> create(ResourceManager* resources = nullptr);

    void setData(std::string_view name);
    // "package/animation", or the animation alone: then the first of that name plays. 0 loops = endless.
    void play(std::string_view animation, int loops = 0, int startFrame = 0);
    const std::string& animationName() const;
    void setLoop(int loops);
    int getLoopCount() const;
    int getFrameNo() const;
    int frameCount() const;
    void stop();
    void setFrameSkipEnabled(bool on); // off: every frame of the clip is seen by some update pass
    void setAlpha(int alpha);          // 0 to 255, on top of the node's opacity
    void setPlayEndCallback(std::function<void(Player*)> callback); // once, after the last loop

    void advance(double seconds);

protected:
    void onEnter() override;
    void onExit() override;
    void draw(engine::Canvas& canvas) override;

private:
    struct State;
    std::unique_ptr<State> m_state;
};

// Moves all players that are on stage and not paused; called by the frame loop.
void advancePlayers(double seconds);

} // namespace ss
