/*
 * Defines storage for the static strings, which start out empty.
 */
#include "platform/desktop/DesktopSettings.h"

std::string DesktopSettings::PCSDK_PAGE_HOST, DesktopSettings::PCSDK_UCENTER_URL;
std::string DesktopSettings::WINDOW_TITLE, DesktopSettings::WINDOW_CAPTION;
