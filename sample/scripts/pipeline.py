"""How the sample draws: the pipeline with its renderers and features, and the four quality tiers."""
import kit


def asset(name, kind, **fields):
    kit.write(f"builtin/Pipeline/{name}.asset", {kind: fields})
    return f"Pipeline/{name}.asset"


def material(name, shader=None, **values):
    kit.write(f"builtin/Pipeline/{name}.mat", {"shader": f"Pipeline/{shader or name}", "values": values})
    return f"Pipeline/{name}.mat"


white = material("Shape")
fogs = [material("Fog" + name, "HeightFog", _FogTint=tint, _Heights=[0, 2.2, 0, 0])
        for name, tint in (("Day", "#f0f4f8b0"), ("Dusk", "#e8b0a0e0"), ("Night", "#283450e0"))]
early = {"renderPassEvent": 450}  # before transparent things, which cover them
# Those that would cost a whole picture in every frame are off until somebody wants them.
features = [
    asset("UnderWaterMask", "UnderWaterMaskFeature"),
    asset("HomeWaterPassFeature", "HomeWaterPassFeature", settings=early),
    asset("HeightFog", "HeightFogRenderFeature", material=fogs),
    asset("EffectMask", "RenderMaskFeature", active=False, material=white),
    asset("AirDistortion", "AirDistortionFeature", active=False, material=material("Shimmer")),
    asset("MapOutline", "MapOutlineFeature", settings=early, maskMaterial=white, material=material("Outline")),
    asset("CardBattleBlack", "CardBattleBlackRenderFeature", material=material("Darken"), brightLayers=1 << 17),
    asset("MaskBlur", "MaskBlurAndDesaturateFeature", material=material("MaskBlur")),
    asset("Post", "CurstomPostFeature", heibai={"material": material("BlackWhite")}, Heipingguodu={"material": material("Iris")},
          radiaBur={"material": material("RadialBlur"), "RadiusIteration": 8}),
    asset("UIBlur", "VkUIBlurFeature", active=False, SamplingShader="Pipeline/Sampling.shader"),
]
adds = {"_SrcBlend": 1, "_DstBlend": 1}
asset("Pipeline", "PipelineAsset", renderers=[
    asset("Scenes", "RendererData", features=features),
    asset("Plain", "RendererData"),
    asset("Overdraw", "OverdrawRendererData", overdrawMaterialOpaque=material("CountOpaque", "Shape", _Color="#301808", **adds),
          overdrawMaterialTransparent=material("CountTransparent", "Shape", _Color="#081830", _Cull=0, **adds)),
    # The map's tools look for these two: one that adds 0.03 of linear red a draw, and the view again.
    asset("Tally", "OverdrawRendererData", overdrawMaterialOpaque=material("Tally"), overdrawMaterialTransparent=material("TallyBothSides", "Tally", _Cull=0)),
    "Pipeline/Overdraw.asset"])

kit.write("profiles/WaterMask.mat", {"shader": "unlit", "values": {"_ZTest": 0}})
kit.write("profiles/UnderWater.mat", {"shader": "Pipeline/UnderWater"})
kit.write("profiles/UnderWaterProfiles.asset",
          {"UnderWaterProfiles": {"underMaterial": "WaterMask.mat", "Water_PostProcess": "UnderWater.mat", "WorldWaterlineY": 0}})


def gpus(adreno, mali):
    return {"Items": [{"ModelBaseName": name, "NumberConditions": [{"MinNumber": low, "MaxNumber": high}]}
                      for name, (low, high) in (("Adreno", adreno), ("Mali-G", mali))]}


# A desktop draws at one and a half times these scales: 2/3 is the screen's own.
low = {"renderScale": 0.4, "maxRenderHeightResolution": 720, "defaultFPSLevel": "Low", "shaderLodLevel": 100, "masterTextureLimit": 2,
       "anisotropicFiltering": "Disable", "skinWeights": 2, "battleLodBias": 1, "defaultGPUModelNumber": gpus((0, 599), (0, 57))}
medium = low | {"renderScale": 0.55, "maxRenderHeightResolution": 900, "shaderLodLevel": 200, "masterTextureLimit": 1, "skinWeights": 4,
                "battleLodBias": 0, "supportsMainLightShadows": True, "mainLightShadowmapResolution": 512,
                "additionalLightsRenderingMode": "PerVertex", "maxAdditionalLightsCount": 2, "defaultGPUModelNumber": gpus((600, 629), (58, 72))}
high = medium | {"renderScale": 0.6667, "maxRenderHeightResolution": 1080, "defaultFPSLevel": "High", "shaderLodLevel": 300,
                 "masterTextureLimit": 0, "anisotropicFiltering": "Enable", "supportsSoftShadows": True, "mainLightShadowmapResolution": 1024,
                 "shadowTransparentReceive": True, "additionalLightsRenderingMode": "PerPixel", "maxAdditionalLightsCount": 4,
                 "enableBloom": True, "defaultGPUModelNumber": gpus((630, 649), (73, 77))}
very_high = high | {"msaaSampleCount": 4, "mainLightShadowmapResolution": 2048, "anisotropicFiltering": "ForceEnable", "supportsHDR": True,
                    "colorGradingMode": "HighDynamicRange", "supportsCameraDepthTexture": True, "supportsCameraOpaqueTexture": True,
                    "maxAdditionalLightsCount": 8, "enableDepthOfField": True, "enableMaskBlurAndDesaturate": True,
                    "defaultGPUModelNumber": gpus((650, 999), (78, 999))}
kit.write("profiles/QualityConfig.asset", {"QualityConfig": {"FPSLevel": [30, 45, 60], "qualityInfos": [low, medium, high, very_high]}})
