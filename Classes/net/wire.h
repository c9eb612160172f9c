#pragma once

#include "engine/http.h"

#include <picojson.h>

#include <string>

// How a request and its reply look on the line.

inline constexpr const char* kOpeningRequest = "get_request_data"; // hands out the first key

// Of both queues; the master tables may take longer.
inline constexpr int kQueueConnectSeconds = 20, kQueueReadSeconds = 40;
inline constexpr int kSilentRetries = 2; // before the player hears of a lost line

// Who sends decides on small differences of form.
enum class Sender { Login, Town, Menu };

engine::HttpRequest requestFor(const std::string& api, picojson::object members, Sender sender);

bool arrived(const engine::HttpResponse& response); // the transfer came through

// Raises an error unless the body is JSON, plain or under the key that the request went out with.
struct Decoded
{
    picojson::value json;
    bool encrypted = false;
};
Decoded decode(const engine::HttpResponse& response);
