#pragma once

#include "records/list_records.h"
#include "widgets/rows.h"
#include "widgets/window.h"

#include <string>
#include <vector>

struct StMasterAwardReward;

// The player's awards: what each counts, the rank reached and what the next one brings.
class awardMain : public gameWindow, public LiveInstance<awardMain>
{
public:
    awardMain();
    static engine::Ref<awardMain> create(const std::string&) { return engine::make<awardMain>(); }
    static awardMain* sharedInstance() { return liveInstance(); }
    void set_layout(); // and asks for the awards

    void setAward(const StAwardInfo& award) { m_awards.push_back(award); }
    void setServerEnd(); // all awards are there
    void update(float seconds) override;

private:
    engine::Ref<engine::Node> awardRow(const StAwardInfo& award);
    void button_close(engine::Widget*);
    void close_scene();

    std::vector<StAwardInfo> m_awards;
    RowList m_rows;
    bool m_ready = false; // the awards have come, or won't
};

// A rank was reached; then, what it brings.
class awardPopup : public gamePopup<>
{
protected:
    void wireButtons(int sparkles); // which stay hidden
};
class awardCompPopup : public awardPopup
{
public:
    explicit awardCompPopup(const StAwardInfo& award);
};
class awardCustomMaterialPopup : public awardPopup
{
public:
    explicit awardCustomMaterialPopup(const StAwardInfo& award);
};

inline constexpr int kTopAwardRank = 3;

// Of the rank that follows; null when it brings nothing.
const StMasterAwardReward* nextReward(const StAwardInfo& award);
// Its picture; a plain award without a reward.
engine::Sprite& addRewardPicture(engine::Node& parent, const StMasterAwardReward* reward, engine::Vec2 place);
