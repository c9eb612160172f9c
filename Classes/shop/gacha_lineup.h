#pragma once

#include "records/list_records.h"
#include "widgets/window.h"

#include <vector>

// All prizes of the gacha on show, the rarest first, ten to a page.
class gachaResultHistoryPopup : public gamePopup<>, public LiveInstance<gachaResultHistoryPopup>
{
public:
    gachaResultHistoryPopup();
    static gachaResultHistoryPopup* sharedInstance() { return liveInstance(); }

private:
    void readLineup();
    void showPage();
    void showArrow(const char* name, bool shown);
    void turnPage(int by);
    void openDetail(const StGachaInfo& prize);
    void button_close(engine::Widget*);

    std::vector<StGachaInfo> m_lineup;
    int m_page = 0, m_pageCount = 1;
    bool m_detailOpen = false;
    engine::Node* m_cards; // of the page
};
