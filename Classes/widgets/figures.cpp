/*
 * Loads animation files and makes players for them.
 */
#include "widgets/figures.h"

engine::Ref<ss::Player> makePlayer(const std::string& file)
{
    ss::ResourceManager::getInstance()->addData(file + ".ssbp");
    auto player = ss::Player::create();
    // The data goes by its bare name; without a slash, npos + 1 is 0 and the whole string stays.
    player->setData(file.substr(file.rfind('/') + 1));
    return player;
}

engine::Ref<ss::Player> makeCitizen(int chara_id, bool grey)
{
    return makePlayer((grey ? "res/human_ss5/chara_gray_" : "res/human_ss5/chara_") +
                      std::to_string(chara_id));
}
