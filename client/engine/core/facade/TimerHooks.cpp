/*
 * Gives the timer slots their storage; decltype takes each type from the header, so a signature is
 * changed only there.
 */
#include "engine/core/facade/TimerHooks.h"

namespace VkGUI {

decltype(TimerHooks::GetCountDownAction) TimerHooks::GetCountDownAction;
decltype(TimerHooks::GetCountDownActionCallBack) TimerHooks::GetCountDownActionCallBack;
decltype(TimerHooks::SetTimeout) TimerHooks::SetTimeout;
decltype(TimerHooks::RemoveTimeaction) TimerHooks::RemoveTimeaction;

}  // namespace VkGUI
