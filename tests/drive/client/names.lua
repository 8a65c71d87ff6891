-- Scripts find all that they call by name, and GameUtil has nothing else.
local functions = {
    -- System
    [[Equals LogInCSharp LogToFile LogAllMsgToFile AddSleepTimeoutController SetSleepTimeoutController
      RemoveSleepTimeoutController AddGlobalTimer AddGlobalLateTimer RemoveGlobalTimer ResetGlobalTimer
      GetAllTimerDebugInfo SetDebugLogMask CloseMaskLogMgr ShowFPS GetFPS ShowServerTime ShowStat AddStatInfo
      GetTotalTimerCount GetAssetsPath GetStreamingAssetsPath RemoveAllStatInfo Utf8ToUnicode UnicodeToUtf8
      IsRunningInEditor NewGUID IsEvaluation IsForceGuest SetPreviewSwitch GetPreviewState GetProxySDK BeginSamp
      EndSamp YYBCheckNeedUpdate YYBPopup GenRandomSeed GetDiskFreeSpace md5 Base64Encode Base64Decode
      GetSpecialRegion EnableTick IsNoResourceUpdate GetLocalResourceVersion GetLocalPreviewPackMd5
      GetServerPreviewPackMd5 GetWebUrl GetPlatFormVersion SetNeedUpdateWirelessNetwork EasyWarn SetPlayerPrefs
      GetPlayerPrefs RepostErrorLog SetFTPInfo UploadLogFile GetSteamUserInfo AntiAddictionLogout
      VerifyAntiAddiction InitSDK RequestStoragePermission]],
    -- HTTP transfers
    [[downLoadUrl upLoadFile httpPost httpPostForm RoleListPost]],
    -- Resources, caches, memory and object-table reports
    [[SetDefaultSyncIO SetDefaultCreateImmidiate SetLoadTimeLimit SetLoadCountLimit CombineMeshes
      SetCreateImmidiateThreshold SetResDelay GetResDelay AsyncLoad SyncLoad PrintResourceCache ClearResourceCache
      SetFileLoaderLowPriority SetFileLoaderPriorityForMap SetFileLoaderHighPriority StaticBatching
      GenAlphaTexFromJPG GC GetVeroTotalMemory EnableIOLog GetIOLog EnableResLog GetResLog FindResCache AddResCache
      UpdateResCache RemoveAllResCache GetResCacheCount CreateDirectoryForFile ReleaseAll UnloadUnusedAssets
      SetMaxResCacheCount SetMaxResCacheTime gifConvertPng getTextureAssetCacheCount PrintObjMapTypesInfo
      PrintObjTraceInfo GetObjMapCount UIReleaseInactive UnbindUserData GetUsedHeap FontRequestCharactersInTexture
      CheckSkillGfx ReadFileAllContent DeleteFile HasDebugPath LoadAsset ReleaseInstanceResource ClearDirtyObjects
      ReleaseDelayedResource]],
    -- Server time, protocol decoding, recording and replay, directory requests
    [[GetServerGMTTime GetServerMillisecondsTime GetMillisecondsFromEpoch GetTickCount GetServerSendTime
      GetServerDeltaTime SetTimeZoneBias SystemLocalTime OnPrtc_GameDataSend OnDealServerDataSend GetProtoStream
      ProtocolStatistic GetProto ParseMoveProtocol ParseParabolaMoveProtocol ParseLineMoveProtocol
      ParseStopMotionProtocol ParseUnitHideProtocol Int64FromString RecordProtocolBegin RecordProtocolEnd
      RecordProtocolFlush RecordProtocol ReplayProtocolBegin ReplayProtocolEnd OnReplayProtocolStart ReadProtocol
      ReportProtocolRecord RefreshDir GetServerList GetDirVersion GetDateTime ParseRPC ParseUnitAppear
      ParseUnitTeleport ParseEntityComponentsHead ParseEntityComponentsBody RegistMsgDef]],
    -- Entities
    [[PauseTrigger AddMoveBehavior AddFlyMoveBehavior AddClimbBehavior AddHPMoveBehavior AddTurnBehavior
      AddChargeBehavior AddForceMoveBehavior StopForceMove ResetForceMoveData PauseForceMove ChangeChargeTargetPos
      AddHPJoystickMoveBehavior GetHPJoystickMoveDir RotateTowards AddHPArcMoveBehavior AddShadowMoveBehavior
      AddECStandGroundBehavior ChangeHPArcMoveSpeed ChangeHPJoystickMoveSpeed SetUsePhysic SetPhysicLock
      AddHPAutoMoveBehavior RemoveBehavior CheckExistBehaviorTypeOf MoveToNearestValidPos AddECObjectComponent
      SetECObjectIsPlayer SetECObjectIsBoss SetECObjectIsBuilding SetECObjectCampMask SetECObjectUnitType
      SetECObjectFollowObj CalcDistToHost SetMoveStampSn RestHostComponentInfo NotifyObjectPos AddTimer RemoveTimer
      ResetTimer SetGameGravity SetGameMaxRelativeHeight SetGameBossMaxHeightRate PrintTimerLog AddRegion
      ClearRegions RawGetPosition RawGetForward JumpAction StoreHostPlayer SetAnimationNormalSpeed RedirectBones
      GetAnimationNameIndex ChangeDisplayState AddRigidbody RemoveRigidbody SwitchMoveByServer MoveAndTurn]],
    -- Skills, projectiles, cooldowns, effects and sound requests
    [[QueryCollideWithTargetInRange GetCurFxNum GetFxNumInTypeOf PushFxoneType RequestFx RequestSound GetSoundMute
      SetSoundMute SetSoundMaxCount GetVolume SetVolume AddCoolDownData UpdateCoolDownData GetCoolDownData
      AddCoolDownComponent AddQGUICoolDownComponent StopQGUICoolDownComponent AddDieFlyEffect SelectorGizmosDebug
      PointInRange PlayFlyFx PlayRoleShake AddRoleShake AddTweenShaderEffect SetCGVolume BulletUpdater
      SetCurveBulletData SetSoundPath CalcBeHitFxWorldDirLineWithRandom CalcAngleFromForward
      CalcBeHitBoxSurroundWorldPos SetBeamFxData SetParticleSystemMaxPatricles MakeParticleSystemReplay]],
    -- World, navigation, terrain grid, camera and lighting
    [[TestIsValidPoint ThisPointIsValid CreateNavSampler SetLightmaps GetWorldPosFromClickPos WorldPosToScreenPos
      AddSkyBoxBehavior SetSupportPlaneRaycastMask GetSupportPlaneRaycastMask Distance DistanceH Lerp SetSceneLod
      SetShakeDetectorParam GetSupportPlaneHeight GetNavMeshHeight CheckArcPointAvailable CheckLinePointAvailable
      CreateFencingMesh SetTerrainPixelError GetMainCamera InitSceneTerrainHeightMap ReleaseSceneTerrainHeightMap
      UpdateRecast GetNearestValidPos Addobstacle Removeobstacle Addboxobstacle Removeboxobstacle GetCamMainFov
      SetCamMainFov SetUNSeeker ChangeLightEnvironment EnablePostBloom ShaderPropertyToID InitVMR VMRSwitchEnable
      VMRCellInitTerritory VMRCampInitColor VMRNotifyDataIsInit VMRSetTerritoryToCamp
      VMRSetTerritoryToCamp_InMiniMap VMRGetPathPosList VMRSetHostCamp VMRSetTerritoryWalkable
      VMRBlinkAllTerritoryExceptCampNeutral VMRIsTouchCell VMRGetTerritoryID VMRNowTouchCellIsCanCross
      VMRSwitchTerritoryShowState VMRSwitchDebugMode VMRSetRegionPartCampInfo SetRegionPartOtherCfg
      GetNewPosByRayFromAToB SetZFSeeker Lerpf LerpAngle]],
    -- User interface, HUD texts, media player
    [[SetDropdownOptions PreloadHUDFont PreloadUHUDAnim PreloadUHUDSprite PreloadUHUDFont SetHudText SetUHudText
      UpdateUHudOffset InitUHudData SetProgress EnableHudText GetMaxKGUIDepthRecursively AddKGUIDepthRecursively
      DestroyGameUpdateBackgroundDialog LoadTexture OnScrolling AddDragListener ScreenShot InputFieldPopUpHandle
      InputFieldHideHandle GetIsOverUI RawImageSetColor SetGameObjectLayerWithItsChildren GetAllQGUIModelCamStatus
      SetAllQGUIModelCamStatus MediaPlayerIsPlaying MediaPlayerOpenFile MediaPlayerPlay MediaPlayerStop FindChildBFS
      FindChildBFSByPostfix UnRefLuaCallback ActiveWindow]],
    -- Cutscenes and movies
    [[PlayCG IsCanSkipCG IsCGPlayGameMusic GetCGDelaySkipSec PlayMovie PlayTimeLine ReplaceCgPlayers]],
}

local classes = {
    -- Runtime services
    [[ECDebug HWInfoCfgData Performance PermissionMgr SCurve StringUtil SysInfo SystemInfoBridge]],
    -- Client core
    [[GameAutomator GMObserveInputHdl ShowQuitTips]],
    -- Resources
    [[DownLoadVideos StreamingAssetHelper]],
    -- Network
    [[ByteArray ECGameSession Octets OctetsStream TaskInterface]],
    -- Protocol messages
    [[ActionHitEffect CastSkillInfo Damage EffectAction EntityBriefInfo EntityPos EntityProp Heal RemoveBuff
      RingEffect SCBroadCastActionHitEffects SCBroadCastActionUseSkill SCBroadCastAddBuffs
      SCBroadCastBuffTriggerEffects SCBroadCastRemoveBuff SCBroadCastRingTriggerEffects SCBroadPlayerAliveStateList
      SCBroadPlayerStateList SCEntityBriefInfo SCEntityProps SkillBuff StateList TransEffect WorldPos]],
    -- Entities
    [[ActionComponent AnimationBlendSetting AnimEvent CustomColliderComponent DetourProximityGridMgr DynamicObj
      ECObjectComponent ECVeroEventBehavor HeadLookController HingeJointBuilder ID_FILTER MotiqanAnimationData
      RelatedModelComponent RuntimeModelOffsetComponent TavernEasyMoveComponent ULBodySepComponent UtilsForLua
      VerticalToGround]],
    -- Skills
    [[AlertRange BehitFxEmitor ECPerform ECSkill ECSkillGfx ECSkillManager ECSkillMoveJumpInfo ECSubObjSkill
      FlyToTarget FxAreaWarningCtl FXTweenProjectorMan FXTweenScale JumpMotion LinearMotor MonsterWarningArea Motor
      QGUISkillCollDownLine RangeHelper SectorArea SkillBeamFx SkillEasyBulletUpdater SkillLineFx
      UnitAreawarningComponent]],
    -- Visual effects
    [[AddProjector CanYing CausticsImageEffect EasyDof ECTweenBeHurtEffect ECTweenBlurEffect ECTweenFastVignette
      EffectTexture FxCacheMan FxDuration FxFollowingTarget FxOne ImageEffectBloom ImageEffectRadialBlur
      ImageEffectsHueSaturationValue ImageEffectUIBlur ImageEffectWiggleBlur ImageGrab InstanceeRender
      LightmapSavingData MaterialFxPlayer MeshRenderLayerControl Ovik_post_effect_blur ParticleLayerControl
      ParticleOrderLayerAuto PlayerMaterialAnimation TweenShaderEffect Vignette VignetteUpdater]],
    -- Scene and camera
    [[AnimationInstancing BossCameraController BossCamMotion CameraAdapter CameraCoverCheck CameraCtrlBased
      CameraShakeConfig CameraShakeDateBase CameraShakeMgr CameraShakerBase CullingCamera_Auto DynamicLoadData
      DynamicTerrainComponent ECCameraFocus ECCameraPush ECCameraShake FOWInit GameLogicDrawLine GUI3DMixCameraMgr
      MainCamera MainCameraBigWorldFreeView MainCameraController MainCameraThirdView MainCameraTouchCtl
      MainPostCamera MapDynLoadSavingData MyRenderSettings NormalCameraEffectData NormalCameraShaker OceanCamera
      PhyColliderTriger RendererData RoundCameraShakeData RoundCameraShaker SceneQtreeeRendererData
      SceneQtreeeUserData SceneQuadtree Spawner TerrainRendererData Weather WeatherManager]],
    -- User interface
    [[AutoSize BillboardLogic ButtonScale CommonTips DOSwingUtils Dragable DragGameObject DragImage DropdownExt
      ECMall ECMallCatalog ECMallCatalogItem ECMallItem ECPateTextComponent ECReturnComponent GrayImage GuaGuaLe
      GuideToPos GUIMsgHandler GUIRoot HUDFollowTarget HUDText4 NestedPrefab QGUIModel QGUIMsgHandler
      QGUIPateTextComponent QGUISpriteAnimation QGUITweenPosition QGUITweenRotation QGUITweenScale RadarChart RTT
      SelectImage SliderAnimation SorterTag SpringPanel ToggleExt ToggleGroupExt TweenRotation360 UHUDFollowTarget
      UIBetterGrid UIBoundsAnchor UIButtonColorExt UIGaussianBlurLayer UIGmoCache UILayout UIList UIMapTouchCtl
      UIModel UIParticle UIResizedSnap UIScaledSnap UIToggleEx UIUserData VirtualJoystick]],
    -- Rich text
    [[AtlasImage CustomFont InlineText KGUIHTML SpriteAsset]],
    -- Territory grid
    [[VMRSurfaceUIPlugin]],
    -- Sound
    [[SoundEventExtend AudioFollowComponent AudioListenerDisController SoundCacheMan SoundOne SoundEventMan
      EventHostListener]],
    -- Cutscenes
    [[CGCameraMove CGLuaDrama CGLuaEvent CGLuaEventPlayAni CGLuaEventPlayOther CGLuaEventScale CGLuaEventScreenTint
      CGLuaEventShake CGLuaEventUITween PlayerSpeak PlayerWink PlayMovieMgr WDrama WEvent WEventMove]],
    -- Update flow and SDK bridges
    [[FBCallbackObj FBSDKPlatform GoogleAnalyticsPlatform GoogleCallbackObj GoogleSDKPlatform ZVCallbackObj
      ZVSDKCallback ZVSDKPlatform MVCallbackObj MVSDKCallback MVSDKPlatform MISDKCallback MISDKCallbackObj
      MISDKPlatform TaptapCallbackObj TapTapSDKPlatform]],
    -- Developer tools
    [[DrawLine MyComponent]],
}

local enumerations = {
    [[AmbientMode AnchorUpdate AnimationBlendMode Axis BarDirection CameraClear CountedWidgets DeviceType Ease
      FillMethod FitMode FogMode FontStyle HorizontalOverflow ImageType Key LabelAlignment LabelCrispness
      LabelEffect LabelOverflow LogKind LoopType MouseButton MoveDirection NetworkReach ParticleScaling
      ParticleShape PlatformKind PlayMode Primitive ReflectionMode RenderFormat ScrollMovement SelectableTransition
      SelectionState SendMessageOptions TextAnchor TextureFilter TextureFormat TextureWrap TouchPhase TrackDirection
      UIClipping UIMovement UIPivot UISpriteType UITableDirection UITweenerMethod UITweenerStyle VerticalOverflow
      WrapMode]],
}

local faults = {}
local function check(lists, isThere)
    for name in table.concat(lists, " "):gmatch("%S+") do
        if not isThere(name) then table.insert(faults, name .. " is missing") end
    end
end

local known = {}
check(functions, function(name)
    known[name] = true
    return type(GameUtil[name]) == "function"
end)
check(classes, function(name) return _G[name] and _G["mt" .. name] end)
check(enumerations, function(name) return _G[name] and type(select(2, next(_G[name]))) == "number" end)
for name in pairs(GameUtil) do
    if not known[name] then table.insert(faults, "no script calls GameUtil." .. name) end
end
assert(#faults == 0, table.concat(faults, "\n"))
assert(Ease.Linear == 1 and Ease.InOutFlash == 35 and CameraClear.Color == 2)
