/*
 * Holds the one copy of the debug switches, counters and hooks that both sides of a call share
 * through the header. As static data without initialisers, the flags start false and the hooks
 * start with no handler given here.
 */
#include "facade/ZDebug.h"

namespace SlgGame::Facade {

bool ZDebug::IsDebug;
bool ZDebug::ForceRequiresSrgbBlitToBackbuffer;
Action<> ZDebug::ShowFPS, ZDebug::HideFPS, ZDebug::ShowDebugUI, ZDebug::HideDebugUI;
Action<> ZDebug::ExitUIDisableMode;
Func<std::string, bool, bool, bool, int32_t, bool, const std::string&> ZDebug::GetLogString;
Func<const std::vector<std::string>&, bool, bool, bool, int32_t, bool, const std::string&> ZDebug::GetLogList;
Func<std::string, bool> ZDebug::GetNoviceGuideLogString;
bool ZDebug::IsGmRequestMapData;
Action<const SlgGame::Message::MessageBase&> ZDebug::OnSetRetSimpleMapData;
Action<int32_t, int32_t> ZDebug::OnNextReqMapData;
// Static integers start at zero, so no step is told to fail until a test sets its count.
int ZDebug::TestNetCheckRandomFail, ZDebug::TestvmsAccessReqError, ZDebug::TestvmsAccessDealError, ZDebug::TestremoteServerMapError;
int ZDebug::TestloginGameLoginRequestFail, ZDebug::TestloginGameLoginRequestInfoError,
    ZDebug::TestloginGameLoginRequestStopMaintenaceError, ZDebug::TestloginGameLoginRequestCodeError,
    ZDebug::TestloginServerConnectingFail, ZDebug::TestloadingBaseDataError;

}  // namespace SlgGame::Facade
