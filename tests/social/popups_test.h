#pragma once

#include "records/award_records.h"
#include "records/list_records.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/text.h"
#include "tests/town_player.h"

// A popup over the town, with the other players of the server behind it.
class PopupTest : public TownPlayer
{
protected:
    using Fault = standin::Fault;

    void SetUp() override
    {
        enter();
        master_award.conditions.clear(); // no award is celebrated in between
        other.disp_user_id = "20000001";
        other.nickname = "けんた";
    }

    // Adds a popup as its opener does; `result` is what it tells in the end.
    template <class Popup> engine::Weak<Popup> open(const engine::Ref<Popup>& popup)
    {
        result.reset();
        popup->pop_end = [this](bool told) { result = told; };
        town().add(popup, 100);
        settle();
        return popup;
    }
    std::string told(const std::string& api, const std::string& member)
    {
        std::string last;
        for (const auto& request : game.server()->received()) {
            if (const auto found = request.members.find(member);
                request.api == api && found != request.members.end()) {
                last = found->second;
            }
        }
        return last;
    }

    StFriendData other;
    std::optional<bool> result;
};
