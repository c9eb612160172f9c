// Rows, backgrounds, small buttons and badges of the windows over the town.

#include "people.h"

#include <algorithm>

namespace art {

namespace {

// Turns tables into the pictures of the game's windows. addWindows paints plain plates and name
// rows itself and calls an adder for each other group; these pass names, sizes and drawing
// functions to the Plan, and the drawings hold copies of their table rows or refer to static data.
// Push buttons and event headings are made a second time with English words, under the same path
// behind kEnglishPack. Help pages are the exception to the fixed lists: their names come from a
// table that the plan supplies.
struct Plate
{
    const char* name;
    int width, height;
    Colour colour;
    // Height of the coloured bar that nameRow paints. Only the entries of kRows make use of it;
    // for the plain plates it has no effect.
    int band = 20; // of a row's name
};

// Backgrounds that texts and pictures are laid on.
const Plate kPlates[] = {
    {"res/common/window_numberbg", 120, 60, 0xfff1d6},
    {"res/production/production_bg", 650, 108, 0xfff1d6},
    {"res/production/production_bg_lock", 650, 108, 0xd9d4cc},
    {"res/friend/exchange_panel_bg", 650, 128, 0xfff1d6},
    {"res/friend/window_numberbg_mini", 64, 30, 0xffffff},
    {"res/friend/gift_message_bg", 400, 44, 0xffffff},
    {"res/ranking/list_back", 220, 200, 0xfff1d6},
    {"res/ranking/list_on", 200, 30, 0xffe08a},
    {"res/ranking/list_off", 200, 30, 0xfff8e8},
    {"res/Bulletin_board/bulletin_detail_bg_orange", 600, 190, 0xffe6c2},
    {"res/Bulletin_board/bulletin_detail_bg_pink", 600, 190, 0xffe1ea},
    {"res/profile/prf_bg", 420, 146, 0xd9eefa},
    {"res/profile/prf_bg_pink", 420, 146, 0xffe1ea},
    {"res/profile/prf_humbnail_bg", 190, 190, 0xd9eefa},
    {"res/profile/prf_humbnail_bg_pink", 190, 190, 0xffe1ea},
    {"res/profile/prf_name_bg", 420, 60, 0xd9eefa},
    {"res/profile/prf_name_bg_pink", 420, 60, 0xffe1ea},
    {"res/profile/prf_colorchange_bg", 420, 80, 0xd9eefa},
    {"res/profile/prf_colorchange_bg_pink", 420, 80, 0xffe1ea},
    {"res/profile/prf_comment_bg", 420, 100, 0xd9eefa},
    {"res/profile/prf_comment_bg_pink", 420, 100, 0xffe1ea},
    {"res/profile/prf_plate_bg", 620, 110, 0xfff1d6},
    {"res/profile/text_bg", 400, 50, 0xffffff},
    {"res/award/award_bg", 660, 108, 0xfff1d6},
    {"res/login/login_panel_bg", 116, 68, 0xfff1d6},
    {"res/login/backpicture_serif", 64, 48, 0xfffdf6},
    {"res/profile/prf_plate", 640, 34, 0xffffff},
    {"res/option/help_bg", 620, 50, 0xfff1d6},
    {"res/option/bg", 620, 50, 0xffe6c2},
    {"res/option/ng_bg", 350, 40, 0xffffff},
};

// Rows with a name in light letters above and a line in brown below.
const Plate kRows[] = {
    {"res/mission/mission_list_bg_blue", 530, 58, 0x4f93c8, 29},
    {"res/friend/list_panel_blue", 530, 58, 0x4f93c8},
    {"res/friend/list_panel_pink", 530, 58, 0xe0709a},
    {"res/Bulletin_board/bulletin_bg_blue", 580, 58, 0x4f93c8},
    {"res/Bulletin_board/bulletin_bg_orange", 580, 58, 0xe08a3a},
    {"res/Bulletin_board/bulletin_bg_pink", 580, 58, 0xe0709a},
    {"res/news/notice_left_subtitle_bg", 650, 72, 0xe08a3a},
};

// words may be empty for a button with only a sign, and sign may be empty for one with only words.
// Neither is a null pointer in the table.
struct PushButton
{
    const char* name;
    int width, height;
    Colour colour;
    const char* words;
    const char* sign;
    // Buttons that are switched off set this to false; addPushButtons then registers a single
    // still picture instead of a button.
    bool pressed = true; // has a pressed look
};

// words is also the key into kEnglishWords. Change a Japanese word here and there together, or the
// button loses its English picture without any error. Words missing from that table, such as ON,
// SKIP and OK, get no picture of their own in the English pack.
const PushButton kButtons[] = {
    {"res/mission/btn_detail", 120, 44, kBlue, "詳細", "lens"},
    {"res/mission/btn_please_join", 170, 48, kGreen, "協力をたのむ", "friends"},
    {"res/mission/btn_with_black", 170, 48, kGrey, "協力をたのむ", "friends", false},
    {"res/mission/btn_panel", 120, 44, kOrange, "パネル", "puzzle"},
    {"res/mission/btn_shortcut_board", 150, 44, kGreen, "けいじばん", "board"},
    {"res/mission/btn_shortcut_cityhall", 150, 44, kGreen, "市庁舎", "flag"},
    {"res/mission/btn_shortcut_crystal", 150, 44, kOrange, "クリスタル", "crystal"},
    {"res/mission/btn_shortcut_depot", 150, 44, kGreen, "倉庫", "crate"},
    {"res/mission/btn_shortcut_friend", 150, 44, kGreen, "フレンド", "friends"},
    {"res/mission/btn_shortcut_gasha", 150, 44, kPink, "ガシャ", "capsule"},
    {"res/mission/btn_shortcut_howtoplay", 150, 44, kBlue, "遊び方", "question"},
    {"res/mission/btn_shortcut_mission", 150, 44, kGreen, "ミッション", "clipboard"},
    {"res/mission/btn_shortcut_point", 150, 44, kGreen, "ポイント", "point"},
    {"res/mission/btn_shortcut_req", 150, 44, kGreen, "おねがい", "talk"},
    {"res/mission/btn_shortcut_shop", 150, 44, kGreen, "建設", "hammer"},
    {"res/production/btn_awarddetail", 120, 44, kOrange, "ほうび", "gift"},
    {"res/production/btn_orderlist", 120, 44, kGreen, "リスト", "order"},
    {"res/event/btn_gift_mini", 64, 42, kPink, "", "gift"},
    {"res/friend/btn_allselect", 142, 42, kBlue, "すべて選ぶ", "tick"},
    {"res/friend/btn_allrelease", 142, 42, kGrey, "選択をやめる", ""},
    {"res/friend/btn_confirmation_mini", 64, 42, kGreen, "確認", ""},
    {"res/friend/btn_detail_mini", 64, 42, kBlue, "詳細", ""},
    {"res/friend/btn_quit_mini", 64, 42, kRed, "中止", ""},
    {"res/friend/btn_consent_mini", 64, 42, kGreen, "", "tick"},
    {"res/friend/btn_denial_mini", 64, 42, kRed, "", "cross"},
    {"res/friend/btn_exchange", 142, 42, kOrange, "こうかん", "turn"},
    {"res/friend/btn_gift", 142, 42, kPink, "おくる", "gift"},
    {"res/friend/btn_gift_mini", 64, 42, kPink, "", "gift"},
    {"res/friend/btn_reply_mini", 64, 42, kBlue, "返信", ""},
    {"res/friend/btn_report_gift", 64, 42, kPink, "", "gift"},
    {"res/friend/btn_visit_mini", 64, 42, kGreen, "訪問", ""},
    {"res/friend/btn_visit_mini_off", 64, 42, kGrey, "訪問", "", false},
    {"res/ranking/btn_access", 64, 42, kGreen, "訪問", ""},
    {"res/Bulletin_board/btn_delete_off", 64, 42, kRed, "", "trash"},
    {"res/option/btn_on", 120, 44, kGreen, "ON", "tick"},
    {"res/option/btn_off", 120, 44, kGrey, "OFF", ""},
    {"res/option/btn_confirmation", 120, 44, kBlue, "確認", ""},
    {"res/option/btn_shooting", 120, 44, kBlue, "撮影", "camera"},
    {"res/news/notice_btn_receive", 120, 44, kGreen, "受け取る", ""},
    {"res/news/notice_btn_receives_already", 120, 44, kGrey, "受取ずみ", "", false},
    {"res/gasya/skip_button", 140, 48, kBlue, "SKIP", ""},
    {"res/login/ok", 150, 50, kGreen, "OK", ""},
    {"res/login/ok_off", 150, 50, kGrey, "OK", "", false},
};

// The same buttons' words in the English resource pack.
const std::pair<std::string_view, const char*> kEnglishWords[] = {
    {"詳細", "Info"},
    {"パネル", "Panel"},
    {"協力をたのむ", "Ask for help"},
    {"けいじばん", "Board"},
    {"市庁舎", "Town hall"},
    {"クリスタル", "Crystals"},
    {"倉庫", "Storage"},
    {"フレンド", "Friends"},
    {"ガシャ", "Gacha"},
    {"遊び方", "How to play"},
    {"ミッション", "Raids"},
    {"ポイント", "Points"},
    {"おねがい", "Requests"},
    {"建設", "Build"},
    {"ほうび", "Rewards"},
    {"リスト", "List"},
    {"すべて選ぶ", "Select all"},
    {"選択をやめる", "Select none"},
    {"確認", "Check"},
    {"中止", "Cancel"},
    {"こうかん", "Trade"},
    {"おくる", "Send"},
    {"返信", "Reply"},
    {"訪問", "Visit"},
    {"撮影", "Photo"},
    {"受け取る", "Receive"},
    {"受取ずみ", "Received"},
};

// side is both width and height, as badges are square. sign names an icon, except for "tick",
// which addBadges draws itself.
struct Badge
{
    const char* name;
    int side;
    const char* sign;
    Colour tint;
    bool round = false; // on a white disc
};

// The three medals run from bronze to gold, 01 to 03. The award not yet won uses a different sign,
// not merely a paler tint.
const Badge kBadges[] = {
    {"res/common/icon_check", 36, "tick", kGreen},
    {"res/mission/iconbuildhelp", 76, "hammer", kRed, true},
    {"res/mission/iconareabuild_comp", 76, "flag", kPink, true},
    {"res/friend/icon_gift", 44, "gift", kPink},
    {"res/Bulletin_board/bulletin_icon_friend", 28, "friends", kPink, true},
    {"res/Bulletin_board/bulletin_icon_share", 28, "share", kPink, true},
    {"res/award/star_icon_02", 64, "star", kYellow},
    {"res/award/icon_award_01", 64, "medal", 0xd99a6a},
    {"res/award/icon_award_02", 64, "medal", 0xc4ccd6},
    {"res/award/icon_award_03", 64, "medal", kYellow},
    {"res/award/icon_award_none", 64, "medal to win", 0xe3ddd2},
};

// A speech balloon over a citizen; its tail ends at the lower right.
void talkBalloon(Canvas& c, const char* sign, const Colour& colour, const Colour& tint)
{
    c.outline(2);
    // Drawn for a square of 76; the tail's tip is at 70, 73. Smaller balloons are made by scaling
    // the canvas beforehand, not by other numbers here.
    c.shape("M16 3 L60 3 Q73 3 73 16 L73 44 Q73 56 64 57 L70 73 L50 58 L16 58 Q3 58 3 45 L3 16 Q3 3 16 3 Z",
            colour);
    // The pale field leaves a rim of the balloon's colour around it, and the sign then goes on top
    // of both.
    c.boxPath(8, 8, 60, 45, 9);
    c.fill(Colour(0xffffff, 0.9));
    icon(c, sign, 38, 31, 42, tint);
}

// Registers four kinds of pictures: badges, balloons over citizens, stamps, and a few single marks
// at the end. The sign "tick" is treated apart in the first two, in a different way each time.
void addBadges(Plan& plan)
{
    for (const Badge& badge : kBadges) {
        plan.picture(badge.name, badge.side, badge.side, [badge](Canvas& c) {
            double m = badge.side / 2.0;
            // A yellow disc with a smaller white one on it leaves a ring. At side 76 the radii are
            // 36.5 and 30.4.
            if (badge.round) {
                c.outline(1.8);
                c.oval(m, m, m - 1.5, m - 1.5, kYellow);
                c.ovalPath(m, m, m * 0.8, m * 0.8);
                c.fill(0xffffff);
            }
            // A string_view compares the letters; comparing the bare pointers would only tell
            // whether both are the same address.
            if (badge.sign == std::string_view("tick")) {
                // The tick's points are fixed for a side of 36 and do not follow badge.side. The
                // dark stroke of 9 under the one of 6 leaves an edge of 1.5 on either side.
                c.stroke("M7 18 L15 27 L30 9", badge.tint.dark(0.4), 9);
                c.stroke("M7 18 L15 27 L30 9", badge.tint, 6);
                return;
            }
            // On a disc the sign has to stay inside the white: 0.66 * 76 is about 50, against a
            // white disc 60.8 across. Without a disc it nearly fills the picture.
            icon(c, badge.sign, m, m, badge.side * (badge.round ? 0.66 : 0.97), badge.tint);
        });
    }
    // kBalloon is also the size talkBalloon is drawn for, so it is the divisor of the scale below
    // and cannot be changed alone.
    constexpr int kBalloon = 76, kRowBalloon = 48; // the smaller ones stand in the rows of a list
    const struct
    {
        const char* name;
        const char* sign;
        Colour colour, tint;
        int size = kBalloon;
    } talk[] = {
        {"res/mission/icon_help", "question", kBlue, kBlue},
        {"res/mission/icon_help_hint", "lamp", kYellow, kYellow},
        {"res/mission/icon_help_clear", "tick", kGreen, kGreen},
        {"res/mission/icon_announce", "megaphone", kBlue, kBlue},
        {"res/mission/icon_announce_2", "megaphone", kPink, kPink},
        {"res/mission/icon_raid", "imp", kPurple, kPurple},
        {"res/mission/icon_raid_2", "alert", kOrange, kOrange},
        {"res/mission/icon_helper", "hand", kGreen, kGreen},
        {"res/mission/icon_worker", "hammer", kOrange, kOrange},
        {"res/mission/icon_event", "bell", kPink, kYellow},
        {"res/mission/icon_mission", "clipboard", kYellow, kYellow},
        {"res/friend/balloon_cleanup", "broom", kBlue, kBlue, kRowBalloon},
        {"res/friend/balloon_help", "hand", kGreen, kGreen, kRowBalloon},
        {"res/friend/balloon_help_rare", "star", kYellow, kYellow, kRowBalloon},
    };
    for (const auto& entry : talk) {
        plan.picture(entry.name, entry.size, entry.size, [entry](Canvas& c) {
            // The division must be done in double: 48 / 76 in whole numbers is 0, and nothing
            // could be drawn at that scale. As it is, the row balloons come out at about 0.63.
            cairo_scale(c.cairo(), entry.size / double(kBalloon), entry.size / double(kBalloon));
            // For the tick a pink heart is shown in the balloon, so the tint in that row of the
            // table is not used.
            if (entry.sign == std::string_view("tick")) {
                talkBalloon(c, "heart", entry.colour, kPink);
                return;
            }
            talkBalloon(c, entry.sign, entry.colour, entry.tint);
        });
    }
    const std::pair<const char*, const char*> stamps[] = {{"res/mission/icon_stamp", "CLEAR"},
                                                          {"res/mission/icon_stamp01", "CLEAR"},
                                                          {"res/mission/icon_stamp02", "FAILED"},
                                                          {"res/award/stamp", "DONE"},
                                                          {"res/login/login_get", "GOT IT!"}};
    for (const auto& [name, words] : stamps) {
        // Only the login stamp is half size, 75 by 55 instead of 150 by 110. The same factor goes
        // into the picture's size and into the drawing, so both stay in step.
        double scale = std::string_view(words) == "GOT IT!" ? 0.5 : 1;
        plan.picture(name, static_cast<int>(150 * scale), static_cast<int>(110 * scale),
                     [words = words, scale](Canvas& c) {
                         // Blue ink for the failure, red for the other stamps. The words
                         // themselves decide, so rewording a stamp can change its colour or its
                         // size.
                         Colour ink =
                             std::string_view(words) == "FAILED" ? Colour(0x5a78b8) : Colour(0xe8483f);
                         // Moves the origin to the picture's middle, so the numbers below are
                         // measured from there and the stamp turns about its own centre.
                         Placed turned(c, 75 * scale, 55 * scale, scale, -12);
                         c.boxPath(-62, -27, 124, 54, 14);
                         c.fill(Colour(0xffffff, 0.55));
                         // The same numbers as the white box above, so this thick line follows its
                         // edge; the thin one runs 8 further in.
                         c.stroke("R-62 -27 124 54 14", ink, 6);
                         c.stroke("R-54 -19 108 38 8", ink, 2);
                         c.text(words, 0, 0, 28, ink, {}, 0, 98);
                     });
    }
    plan.picture("res/Bulletin_board/bulletin_icon_new", 40, 20, [](Canvas& c) {
        c.box(1, 1, 38, 18, 8, kRed);
        c.text("NEW", 20, 10, 11, 0xffffff);
    });
    // Turned downwards when its entry is open.
    plan.picture("res/option/help_icon01", 28, 28, [](Canvas& c) {
        c.outline(1.6);
        c.oval(14, 14, 12, 12, kBlue);
        c.stroke("M11 8 L18 14 L11 20", 0xffffff, 3.6);
    });
    // The empty frame for icon_check, which is also 36 wide, so that the tick fits when laid over
    // it.
    plan.picture("res/common/icon_checkframe", 36, 36,
                 [](Canvas& c) { panel(c, 2, 2, 32, 32, 8, 0xffffff); });
}

// A name in light letters on a bar above, a line in brown below.
void nameRow(Canvas& c, const Colour& colour, int band = 20)
{
    panel(c, 0, 0, c.width(), c.height(), 10, 0xfff6e2);
    // The bar starts at 3 and is band high, so with the usual 20 it ends at 23, and with the
    // mission row's 29 at 32.
    c.boxPath(3, 3, c.width() - 6, band, 7); // the name stands in its middle
    c.fill(colour);
    // Squares off the bar's lower corners and leaves the upper ones round. It starts at 13 and
    // ends with the bar at 3 + band. The lower corners begin to bend at band - 4, so band has to
    // be at least 17 for them to be covered.
    cairo_rectangle(c.cairo(), 3, 13, c.width() - 6, band - 10);
    c.fill(colour);
}

void addRanking(Plan& plan)
{
    // Index 0 stands for no medal, then gold, silver and bronze. The trophies in addAwards run the
    // other way, from bronze to gold.
    const Colour metals[] = {kCream, 0xffcf45, 0xcfd8e2, 0xe0a070};
    // The first pair spells out its type; the second one in bare braces takes it over from there.
    for (const auto& [name, colour] : {std::pair{"blue", Colour(0x4f93c8)}, {"pink", Colour(0xe0709a)}}) {
        plan.picture(std::string("res/ranking/panel_") + name, 538, 58, [colour = colour, metals](Canvas& c) {
            nameRow(c, colour);
            // Starts at 1 to pass over the entry for no medal. The medals stand at x = 334, 384
            // and 434, in the light part below the bar.
            for (int i = 1; i < 4; ++i) { // beside the numbers of awards
                icon(c, "medal", 284 + i * 50, 43, 22, metals[i]);
            }
        });
    }
    for (int i = 0; i < 4; ++i) {
        Colour metal = metals[i];
        plan.picture("res/ranking/medal_" + std::to_string(i), 52, 52, [metal, i](Canvas& c) {
            // Number 0 is only a plain cream field, without the crown shape or a digit.
            if (i == 0) {
                panel(c, 3, 6, 46, 42, 12, metal);
                return;
            }
            c.outline(1.8);
            c.shape("M6 14 L17 26 L26 8 L35 26 L46 14 L42 44 Q26 50 10 44 Z", metal);
            c.text(std::to_string(i), 26, 33, 20, 0xffffff, metal.dark(0.6), 2.4);
        });
    }
    const std::pair<const char*, int> frames[] = {{"res/ranking/image_waku", 52},
                                                  {"res/friend/list_waku", 52},
                                                  {"res/Bulletin_board/bulletin_humbnail_bg", 60},
                                                  {"res/Bulletin_board/bulletin_humbnail_detail_bg", 92}};
    for (const auto& [name, side] : frames) {
        plan.picture(name, side, side, [side = side](Canvas& c) {
            // Set in by 2.5, half the line's width of 5, so that the stroke just touches the
            // picture's edge and is not cut. The middle is never filled and stays clear.
            c.boxPath(2.5, 2.5, side - 5, side - 5, 7);
            cairo_set_source_rgb(c.cairo(), 0.55, 0.36, 0.22);
            cairo_set_line_width(c.cairo(), 5);
            cairo_stroke(c.cairo());
            // cairo_stroke uses up the path, so the box has to be laid out again for the second
            // stroke. The light line of 3 over the brown one of 5 leaves a brown edge of 1 on
            // either side.
            c.boxPath(2.5, 2.5, side - 5, side - 5, 7);
            cairo_set_source_rgb(c.cairo(), 1, 0.97, 0.9);
            cairo_set_line_width(c.cairo(), 3);
            cairo_stroke(c.cairo());
        });
    }
}

// Headings over the events that a player took part in.
void addEventHeadings(Plan& plan)
{
    const struct
    {
        const char* name;
        int width;
        Colour colour;
        const char *japanese, *english;
    } headings[] = {{"res/profile/prf_plate_title01", 284, 0xffc46e, "イベント", "Event"},
                    {"res/profile/prf_plate_title02", 160, 0xa9d977, "順位", "Rank"},
                    {"res/profile/prf_plate_title03", 160, 0x9ccdf0, "目標", "Goal"}};
    for (const auto& one : headings) {
        for (const bool english : {false, true}) {
            // The English pack's prefix is put in front of the unchanged path. Making a
            // std::string of the name is what lets + join the parts.
            plan.picture((english ? kEnglishPack : "") + std::string(one.name), one.width, 34,
                         [one, english](Canvas& c) {
                             panel(c, 0, 0, one.width, 34, 10, one.colour);
                             caption(c, english ? one.english : one.japanese, one.width / 2.0, 17, 17,
                                     one.colour);
                         });
        }
    }
}

void addAwards(Plan& plan)
{
    // The trough of the gauge; award_gauge02 is its filling. Both are 218 by 38 and use the same
    // inner box of 210 by 16 at 4, 18, so they must be changed together. The upper part of the
    // picture stays empty.
    plan.picture("res/award/award_gauge", 218, 38, [](Canvas& c) {
        c.box(1, 15, 216, 22, 11, 0x7a5f55);
        c.boxPath(4, 18, 210, 16, 8);
        c.fill(0x53383a);
    });
    plan.picture("res/award/award_gauge02", 218, 38, [](Canvas& c) {
        c.boxPath(4, 18, 210, 16, 8);
        c.fillDown(18, 34, Colour(0xffd98a), kOrange);
        c.boxPath(9, 20, 200, 4, 2);
        c.fill(Colour(0xffffff, 0.5));
    });
    // Bronze, silver, gold, giving icon_trophy_01 to icon_trophy_03.
    const Colour cups[] = {0xe0a070, 0xcfd8e2, 0xffcf45};
    for (int i = 0; i < 3; ++i) {
        Colour cup = cups[i];
        plan.picture("res/award/icon_trophy_0" + std::to_string(i + 1), 126, 126, [cup](Canvas& c) {
            c.outline(2.4);
            for (bool left : {true, false}) {
                // One handle is drawn for the left side, and the second round mirrors it: x = 34
                // becomes 126 - 34 = 92. The cup follows afterwards and covers the handles' ends.
                Placed side(c, left ? 0 : 126, 0, left ? 1 : -1, 1, 0);
                // The wide dark stroke under the narrower one gives the handle an edge of 2.
                c.stroke("M34 30 C6 26 10 70 44 66", cup.dark(0.45), 12);
                c.stroke("M34 30 C6 26 10 70 44 66", cup, 8);
            }
            c.shape("M30 14 L96 14 Q98 80 63 84 Q28 80 30 14 Z", cup);
            c.path("M38 20 L50 20 Q50 62 56 76 Q38 66 38 20 Z");
            c.fill(Colour(0xffffff, 0.45));
            c.box(56, 82, 14, 18, 2, cup);
            c.box(38, 98, 50, 18, 5, 0xa8703c);
            icon(c, "star", 63, 44, 36, 0xffffff);
        });
    }
    plan.picture("res/award/scroll", 8, 24, [](Canvas& c) {
        c.boxPath(1, 1, 6, 22, 3);
        c.fill(kOrange);
    });
}

// Each tab is made in a light version for the open page and a darker one for the rest, with the
// same sign in the same place.
void addTabs(Plan& plan)
{
    const std::pair<const char*, const char*> tabs[] = {
        {"item", "crate"},  {"howtoplay", "question"},      {"gift", "gift"},
        {"report", "mail"}, {"performancereport", "medal"}, {"ranking", "trophy"}};
    for (const auto& [name, sign] : tabs) {
        for (bool on : {true, false}) {
            plan.picture(std::string("res/event/tab_") + name + (on ? "_on" : "_off"), 104, 44,
                         [sign = sign, on](Canvas& c) {
                             // The box runs to 61.5 in a picture 44 high, so its lower corners are
                             // cut off and the tab is open at the foot.
                             c.boxPath(1.5, 1.5, 101, 60, 12);
                             c.paintPath(on ? Colour(0xfff3d8) : Colour(0xe0b67e));
                             icon(c, sign, 52, 23, 34, kYellow);
                         });
        }
    }
}

// One picture to a page of the event's help.
void addHelpPages(Plan& plan)
{
    // Static, because the drawings below keep a reference to one of these lines and may not
    // outlive it.
    static const char* const signs[][3] = {
        {"factory", "arrow", "star"}, {"friends", "arrow", "factory"}, {"star", "arrow", "gift"}};
    int page = 0;
    for (const picojson::value& row : plan.table("master_event_manual")) {
        std::string name = word(row, "resource_name");
        // Passes over names too short to be a letter with an ending such as "a.png", and names
        // with two dots in a row, so that the path made below cannot climb out of res/event/.
        if (name.size() < 5 || name.find("..") != std::string::npos) {
            continue;
        }
        // page counts only the names that were accepted, so skipped rows leave no gap in the
        // sequence. The fourth page starts again with the first line.
        const auto& line = signs[page++ % 3];
        // Cuts off the ending: "help_01.png" becomes res/event/help_01. A name without a dot is
        // kept whole, since substr then takes everything.
        plan.picture("res/event/" + name.substr(0, name.rfind('.')), 420, 200, [&line = line](Canvas& c) {
            panel(c, 0, 0, 420, 200, 16, 0xd9f0d0);
            for (int i = 0; i < 3; ++i) {
                // The middles are at 80, 210 and 340; the arrow between the two signs is smaller,
                // 60 against 100.
                icon(c, line[i], 80 + i * 130.0, 100, i == 1 ? 60 : 100, kYellow);
            }
        });
    }
}

// Name and words are handed to add apart from the button, so that the same row can serve for both
// languages while size, colour, sign and the choice of a pressed look stay the same.
void addPushButtons(Plan& plan)
{
    auto add = [&plan](const PushButton& button, const std::string& name, const char* words) {
        Draw draw = wordButton(button.width, button.height, button.colour, words, button.sign);
        if (button.pressed) {
            plan.button(name, button.width, button.height, draw);
        } else {
            plan.picture(name, button.width, button.height, draw);
        }
    };
    for (const PushButton& button : kButtons) {
        add(button, button.name, button.words);
        // Each Japanese word stands once in the table, so a button gets one English picture at
        // most. Buttons that share a word, such as the several with 訪問, share its entry.
        for (const auto& [japanese, english] : kEnglishWords) {
            if (japanese == button.words) {
                add(button, std::string(kEnglishPack) + button.name, english);
            }
        }
    }
}

} // namespace

void addWindows(Plan& plan)
{
    for (const Plate& plate : kPlates) {
        plan.picture(plate.name, plate.width, plate.height, [plate](Canvas& c) {
            // Low plates get smaller corners: 30 high gives 30 / 3 = 10, while anything from 42 up
            // gets the full 14.
            panel(c, 0, 0, plate.width, plate.height, std::min(14, plate.height / 3), plate.colour);
        });
    }
    for (const Plate& row : kRows) {
        plan.picture(row.name, row.width, row.height, [row](Canvas& c) { nameRow(c, row.colour, row.band); });
    }
    plan.picture("res/friend/friendship_bg", 104, 24, [](Canvas& c) {
        // The bar starts at 6 so that the heart, with its middle at 13, can hang over its left
        // end.
        c.boxPath(6, 2, 96, 20, 10);
        c.fill(Colour(0xd9608a));
        icon(c, "heart", 13, 12, 23);
    });
    addPushButtons(plan);
    addBadges(plan);
    addRanking(plan);
    addAwards(plan);
    addEventHeadings(plan);
    addTabs(plan);
    addHelpPages(plan);
    // Two still pictures, since the pressed look has a name of its own here; it is the same face
    // in a colour darker by 0.15.
    plan.picture("Default/Button_Normal", 64, 40, [](Canvas& c) { face(c, 0, 0, 64, 40, 14, kGreen); });
    plan.picture("Default/Button_Press", 64, 40,
                 [](Canvas& c) { face(c, 0, 0, 64, 40, 14, kGreen.dark(0.15)); });
}

} // namespace art
