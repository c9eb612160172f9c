#pragma once

#include "records/dialog_kinds.h"
#include "records/mission_modes.h"
#include "standin/desktop/driver.h"

#include <set>
#include <string>
#include <vector>

// Walks through the windows of one town, and leaves each as if it had never been open.
class Visitor
{
public:
    explicit Visitor(standin::DriverOptions options) : game(std::move(options)) {}

    void waitForTitle();
    void enterTown();
    // By buttons of the menu, then of the windows; answers with the one that isn't there.
    std::string open(const std::vector<std::string>& way);
    void openDialog(DialogKind kind);
    void openGuide(MissionMode page); // of requests, raids and orders
    void goBack();                    // not from a visit, which is the last

    standin::Driver game;

private:
    void pause();
    std::set<engine::Node*> m_always; // what lies in the town without any window
};
