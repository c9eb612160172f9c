#pragma once

#include <ctime>
#include <string>

// Times by the server's clock; the device's until the server has told its own. The town scene inherits
// these, so that they are called as gameScene::check_difftime and so on. Dates are texts like
// "2016-03-01 09:05:07", in the device's time zone.
class ServerTime
{
public:
    static int change_timestr(const std::string& date); // Unix seconds

    // Seconds to the end while now lies between the two, else -1.
    static double check_difftime(const std::string& start, const std::string& end);
    static double check_difftime(int start, int end);
    // Seconds until `hours` after the start, below 0 once they are over; -1 outside the period.
    static double check_unlocktime(const std::string& start, const std::string& end, int hours,
                                   std::tm* unlock);

    static double sub_time(const std::string& date);  // since the date
    static double sub_time(int seconds);              // since then; -1 unless it is past
    static double sub_time2(const std::string& date); // until the date

    static std::string add_time(int frames); // the date that many frames from now
};
