/*
 * Accepts the request to schedule notifications and does nothing with it.
 */
#include "shell/notifications.h"

void scheduleNotifications() {}
