/*
 * Names the points of a launch and a login that can be reported. No enumerator sets a number, so
 * each value is its place in the list and shifts when another is put in before it. As the name is
 * what travels, renaming one, even to mend its spelling, makes it a different key for whoever
 * counts them.
 */
#pragma once

namespace Analytics {

// Steps of a launch and of a login, for those who watch how far players get. They travel by name.
enum class LogEventKey {
  appBackgroundExecute, gameLaunch, crashInitialStart, crashInitialComplete, permissionCheckModuleStart,
  permissionShowOpenNotification, permissionMgrStartCheck, permissionCheckModuleComplete, assetSlicesLoadStart,
  assetSlicesLoadComplete, assetSlicesLoadFail, assetSlicesLoadFail_1, assetPackCheckStart, assetPackCheckComplete,
  // Goes from 75 percent straight to complete, while the patch download below has a 100 percent
  // step as well.
  assetPackDownloadStart, assetPackDownload25Percent, assetPackDownload50Percent, assetPackDownload75Percent,
  assetPackDownloadComplete, vlkActivatingStart, vlkActivatingComplete, decompressPatchZipStart, decompressPatchZipEnd,
  vmsAccessStart, vmsAccessBack, vmsAccessReqError, vmsAccessDealError, vmsAccessComplete,
  vmsLoadLastRemoteBundlemapTextStart, vmsLoadLastRemoteBundlemapTextComplete, vmsCheckLocalRemoteEmpty,
  patchPartStart, overallCheckStart, patchDownload, patchDownloadCancel, patchDownloadStart, patchDownload25Percent,
  patchDownload50Percent, patchDownload75Percent, patchDownload100Percent, patchDownloadComplete, BSDiffStart,
  BSDiffEnd, patchPartComplete, launchModukesStart, launchModukesComplete, gameStartUp, scriptRuntimeStart,
  scriptRuntimeJIT, scriptRuntimeNOJIT, scriptRuntimeResLoaded, scriptRuntimeLoadAssemblyComplete,
  scriptRuntimeInitMainComplete, scriptRuntimeInitScriptComplete, scriptRuntimeComplete, gamePreloading,
  // The numbered errors are separate keys, so they can be counted apart.
  loginReqCastleData, loginResponseCastleData, loginDealCastleDataError1, loginDealCastleDataError2,
  loginDealCastleDataError3, VersionReqError, popUpWindow, gameCrash, back_protocolresult, chat_error_log,
  loginEnterLoginUI_Pre4, loginEnterLoginUI_Pre5,
};

}  // namespace Analytics
