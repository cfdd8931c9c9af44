/*
 * Gives code a compile-time constant for each parameter name, so that a mistyped name fails to
 * compile instead of failing in a lookup. The struct holds no values and no state: each member is
 * just the text of a key, and the parameter itself has to be fetched with it elsewhere. The first
 * members are written out because their text differs from the constant's name; the rest come from
 * the PARAM macro, which makes both the same. As static constexpr members they need no definition
 * in a source file and no object of the struct.
 */
#pragma once

namespace SlgGame {

// The names of the rows of Common_Params.
struct CommonGameParams {
  // The constant ends in Id, the text doesn't: ResFoodWeightId holds "ResFoodWeight". The same
  // goes for the three after it, so none of the four can be moved into the PARAM list without
  // changing its key.
  static constexpr const char* ResFoodWeightId = "ResFoodWeight";
  static constexpr const char* ResWoodWeightId = "ResWoodWeight";
  static constexpr const char* ResOreWeightId = "ResOreWeight";
  static constexpr const char* ResCrystalWeightId = "ResCrystalWeight";
  // The Chat prefix exists only on the constant. The key is "MaxRecordTime", so search the table
  // for that and not for the name used in code. ChatSamplingRate is built the same way.
  static constexpr const char* ChatMaxRecordTime = "MaxRecordTime";
  static constexpr const char* ChatSamplingRate = "SamplingRate";
  // The key has underscores and a small c in "consume". It must be kept letter for letter, since
  // it has to equal the name of the row.
  static constexpr const char* TreasurePowerConsume = "Treasure_Power_consume";
  // The constant says Cancel where the key says "Cancle". The two spellings are independent: the
  // constant can be renamed freely together with its uses, but the text can change only together
  // with the row.
  static constexpr const char* TreatmentCancelReturnRate = "TreatmentCancleReturnRate";

// Declares a constant and uses its own name as the text: PARAM(WallFireTime) becomes a member
// WallFireTime that holds "WallFireTime". Renaming an entry therefore changes the key too, so odd
// spellings in the list must stay as long as the rows have them. To give a constant another name
// than its row, write it out like those above. The macro brings its own semicolon, which is why
// the entries stand side by side without one. A name entered twice doesn't compile. The #undef
// after the list keeps so common a macro name from reaching files that include this header.
#define PARAM(name) static constexpr const char* name = #name;
  // clang-format off
  PARAM(ChargeResIconNum1) PARAM(ChargeResIconNum2) PARAM(ChargeResIconNum3) PARAM(ChargeResIconNum4) PARAM(ChargeResIconNum5)
  PARAM(DisbandSoldiersReturnRate) PARAM(WarFeverEffect) PARAM(QueueCancleReturnRate) PARAM(BuildingAnimation)
  PARAM(ResourceBubble) PARAM(MysteryShopCost) PARAM(ScoutMarchSpeed) PARAM(RewardMarchSpeed) PARAM(ScoutConsume)
  PARAM(BGMRandomArray) PARAM(ResDimondWeight) PARAM(RecruitCancleReturnRate) PARAM(ImmediatelyFinish) PARAM(BuildingMaxLevel)
  PARAM(HeroNeedShardNum) PARAM(WallFireTime) PARAM(WallFireValue) PARAM(OutfireMoney) PARAM(WallRepairValue) PARAM(WallRepairCD)
  PARAM(WallBreakValue) PARAM(WallAutoRepair) PARAM(WallSmokeTime) PARAM(CancelProduceBack) PARAM(RewardResIconNum1)
  PARAM(RewardResIconNum2) PARAM(RewardResIconNum3) PARAM(MysteryShopBubleIcon) PARAM(MapSearchResrePriorLevel)
  PARAM(WarFeverLevel) PARAM(WarFeverTime) PARAM(MaxCountBuyOnce) PARAM(DonationLimit) PARAM(DonationRecoveryTime)
  PARAM(CreateUnionDiamonds) PARAM(JoinUnionGiftDiamonds) PARAM(UnionNumberLimit) PARAM(UnionHelpLimit) PARAM(HelpTimeMin)
  PARAM(HelpTimePercent) PARAM(HelpGiftSilverCoin) PARAM(HelpGiftGoldCoin) PARAM(HelpGiftSilverCoinLimit)
  PARAM(HelpGiftGoldCoinLimit) PARAM(UnionRenameCost) PARAM(UnionReAbbreviationCost) PARAM(UnionReFlagCost)
  PARAM(HospitalHealTime) PARAM(HospitalHealRes) PARAM(HospitalHealDimond) PARAM(ResFoodValue) PARAM(ResWoodValue)
  PARAM(ResOreValue) PARAM(ResCrystalValue) PARAM(ResDiamondValue) PARAM(AllianceShort) PARAM(AllianceName) PARAM(AllianceNotice)
  PARAM(AllianceReceiveLimit) PARAM(AllianceApplyExpired) PARAM(Rank4NumberLimit) PARAM(Rank3NumberLimit) PARAM(HomeEditorLevel)
  PARAM(WishLimit) PARAM(WishSpend) PARAM(DisbandAlliance) PARAM(UnlockAssistant) PARAM(NameInputLimit) PARAM(PlayerRenameItem)
  PARAM(ChangeRaceItem) PARAM(ResetTalentItem) PARAM(DecorateBuildingReturnRate) PARAM(WishResource) PARAM(WishItem)
  PARAM(WishPoolBubleIcon) PARAM(AllianceShortMin) PARAM(AllianceNameMin) PARAM(AssembleSpeed) PARAM(MoveCityItemId)
  PARAM(ChangeTalentItem) PARAM(InitialVisibleRange) PARAM(ResourceAssistanceSpeed) PARAM(UI3DMinScale) PARAM(UI3DMaxScale)
  PARAM(UI3DInitDistance) PARAM(ExpansionWall_1) PARAM(ExpansionWall_2) PARAM(ExpansionWall_3) PARAM(MarchExploreFog)
  PARAM(HomePeopleNum) PARAM(HomePeopleModel) PARAM(NPCInteractRange) PARAM(CityScoutLife) PARAM(ChatCityLevel)
  PARAM(ChatIntervalTime) PARAM(Trade_Curve_RefreshTime) PARAM(Home_Bonfire_Level) PARAM(Home_Bonfire_CameraPara)
  PARAM(Actionforce_Max) PARAM(Trade_Recommand_Para_Buy) PARAM(Trade_Recommand_Para_Sell) PARAM(Trade_Silver_WeeklyLimit)
  PARAM(Actionforce_Decrease) PARAM(Actionforce_DecreaseMax) PARAM(Search_cycle_time) PARAM(WanderingMerchant_Model)
  PARAM(WanderingMerchant_Limit) PARAM(FirstAttackCity_maxLevel) PARAM(DailyTime) PARAM(WeeklyTime) PARAM(HomeCameraRebound)
  PARAM(ChatClientStorageNum) PARAM(AllianceBuildingTroopsSpeedUp) PARAM(AllianceBuildingTroopsLevelSpeedUp)
  PARAM(TransportHeight) PARAM(TransportBefore) PARAM(TransportAfter) PARAM(AllianceFlagDetailCameraParam)
  PARAM(TransportEventPickupObjects) PARAM(TransportStayTime) PARAM(TransportEventObjects) PARAM(ChatGroupCount)
  PARAM(ChatPrivateStorateNum) PARAM(ChatGroupPlayerCount) PARAM(ChatGroupStorageNum) PARAM(BattleLogNum) PARAM(BattleLogKeepNum)
  PARAM(ChatAddFriendExpired) PARAM(ChatFriendNum) PARAM(SignMax) PARAM(AllianceSignMax) PARAM(ChatPictureWidth)
  PARAM(ChatPictureHeight) PARAM(ChatPictureMB) PARAM(MapResourceAnimationHeight) PARAM(HomeValidCameraRect)
  PARAM(FishingRodModel) PARAM(FishingStrength) PARAM(FishingStrengthReduce) PARAM(FishingStrengthReduceLimit)
  PARAM(FIshingTechnologyLv2) PARAM(FIshingTechnologyLv3) PARAM(FIshingTechnologyLv4) PARAM(FishingTotalTime)
  PARAM(FishingWaitingTime) PARAM(FishingQTETime) PARAM(FishingAutoTimesMax) PARAM(FishingAutoCD) PARAM(VillageItemType)
  PARAM(VillageCritRate) PARAM(Assist_Queue_Limit) PARAM(Rescue_Queue_Limit) PARAM(UI3DMinScale_Editor) PARAM(UI3DMaxScale_Editor)
  PARAM(UI3DInitDistance_Editor) PARAM(CameraMinDist_Editor) PARAM(CameraMaxDist_Editor) PARAM(CameraInitDist_Editor)
  PARAM(CameraDrageMinOffset_Editor) PARAM(CameraDragMaxOffset_Editor) PARAM(FishingRange) PARAM(HeroSleepTime)
  PARAM(NPCDialogueChooseIcon) PARAM(TreasureSurveyCD) PARAM(TreasureNum) PARAM(TreasureConsumeDecrease) PARAM(TreasureConsume)
  PARAM(TreasureSignalTime) PARAM(TreasureTime) PARAM(TreasureDigTime) PARAM(TreasureSignalScale) PARAM(TreasureEffect)
  PARAM(TreasureSignalEffect) PARAM(TreasureRange) PARAM(NPCCameraScaleChange) PARAM(FogMarchDistanceLimit)
  PARAM(TreasureLod3Icon) PARAM(TreasureLod2InteractiveIcon) PARAM(ByteUnitSize) PARAM(AllianceMoveCityItemId)
  PARAM(NewPlayerMoveCityItemId) PARAM(FishingBubbleCD) PARAM(UnionResearchDiamondsCost) PARAM(Treasure_AutoSurvey)
  PARAM(NPC_ExpressionBubble_Time) PARAM(WarningReinforce) PARAM(WarningTransport) PARAM(AllianceWarehouseCurrencyLimitGold)
  PARAM(AllianceWarehouseCurrencyLimitFood) PARAM(AllianceWarehouseCurrencyLimitWood) PARAM(AllianceWarehouseCurrencyLimitOre)
  PARAM(AllianceWarehouseCurrencyLimitCrystal) PARAM(MinTreatmentTime) PARAM(VillageGiftDisplayRup) PARAM(NewPlayerShieldBuffID)
  PARAM(NewPlayerShieldCancancelCastleLevel) PARAM(NewPlayerPVPCantCastleLevel) PARAM(DailyAction) PARAM(DailyActionCount)
  PARAM(DailyActionBuy) PARAM(DailyActionItems) PARAM(DailyActionCost) PARAM(ServerViewportSize) PARAM(FogAnimationTime)
  PARAM(RemainBoxRange) PARAM(RemainBoxEffect1) PARAM(RemainBoxEffect2) PARAM(RemainBoxEffect3) PARAM(RemainBoxEffect4)
  PARAM(RemainBoxEffect5) PARAM(RemainBoxEffect6) PARAM(VehicleDistance) PARAM(IntelligenceRescueTimeLine)
  PARAM(LODCommonIcon_MinScale) PARAM(LODCommonIcon_MaxScale) PARAM(LODCommonIcon_MinDistance) PARAM(LODCommonIcon_MaxDistance)
  PARAM(AllianceColorSchedule) PARAM(CommonHeadHpMoveSpeed) PARAM(CommonHeadHpOffsetScale) PARAM(CastleGunNodePath)
  // clang-format on
#undef PARAM
};

}  // namespace SlgGame
