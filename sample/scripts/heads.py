"""What hangs over the map: plates, panels, bars, bubbles and the numbers of battles, their pictures, and the screen of their roots."""
from PIL import Image, ImageDraw, ImageFilter, ImageFont

import kit
from kit import pictures
from kit.screens import CENTRE, GOLD, INK, PALE, fill, node, screen
from kit.templates import thing

FINE = 4
FONTS = "/usr/share/fonts/truetype/dejavu/DejaVuSans"
NIGHT, BLUE, RED, GREY, GREEN, AMBER, VIOLET = "#16203a", "#2b62b0", "#a83232", "#4a5262", "#3c9a50", "#d79a2b", "#7447b0"


def picture(name, size, draw, **settings):
    fine = Image.new("RGBA", (size[0] * FINE, size[1] * FINE))
    draw(ImageDraw.Draw(fine), *fine.size)
    pictures.save(f"heads/{name}.png", fine.resize(size, Image.LANCZOS), **settings)


def board(name, color, edge, alpha="ec", radius=14):
    size = 2 * radius + 8
    picture(name, (size, size), lambda d, w, h: d.rounded_rectangle([2, 2, w - 3, h - 3], radius * FINE, color + alpha, edge, 2 * FINE),
            border=[radius + 2] * 4)


def sign(d, w, h, glyph, color, size):
    d.text((w / 2, h / 2), glyph, color, ImageFont.truetype(FONTS + ".ttf", int(h * size)), anchor="mm", stroke_width=2, stroke_fill=color)


def medal(name, color, glyph="", edge=GOLD, ink=INK):
    def draw(d, w, h):
        d.ellipse([4, 4, w - 5, h - 5], color, edge, 4 * FINE)
        sign(d, w, h, glyph, ink, 0.6)
    picture(name, (64, 64), draw, mips=True)


def drop(name, color):
    def draw(d, w, h):
        d.polygon([(w * 0.28, h * 0.68), (w * 0.72, h * 0.68), (w / 2, h - 2)], INK)
        d.ellipse([2, 2, w - 3, w - 3], color, INK, 4 * FINE)
    picture(name, (72, 88), draw, mips=True)


for name, color, edge in [("Map_bg_mingzi", NIGHT, "#b8a070"), ("Map_bg_mingzi_red", "#541818", "#e07060"), ("map_bg_server", BLUE, "#9cc4ff"),
                          ("map_bg_server_red", RED, "#ffa090"), ("Map_bg_blue", "#1d4684", "#8cc0ff"), ("Map_bg_red", "#7c2020", "#ff9a88"),
                          ("Map_bg_grey", "#30363f", "#b4bcc8"), ("head_board_gold", "#4a3410", GOLD), ("head_card", "#070a14", "#52648a"),
                          ("head_speech", "#fbf4e2", "#8a7448"), ("march_battle_numbg3", "#7c2020", "#ff9a88"),
                          ("march_battle_numbg4", "#1d4684", "#8cc0ff")]:
    board(name, color, edge)
for name, color in [("head_bar", "#ffffff"), ("march_battle_blue_fill", "#4aa8ff"), ("march_battle_red_fill", "#f0503c")]:
    board(name, color, None, "ff", 4)
for name, color, glyph in [("Map_bg_lv02", BLUE, ""), ("Map_bg_lv_red", RED, ""), ("head_level_gold", "#8a6218", ""), ("head_level_monster", VIOLET, ""),
                           ("main_bg_level_oneself", GREEN, ""), ("main_bg_level_player", AMBER, ""), ("list_icon_1", "#d8a520", "1"),
                           ("list_icon_2", "#8c98a8", "2"), ("list_icon_3", "#a86434", "3"), ("map_icon_bomb", "#b85c14", "☢"),
                           ("map_icon_hacker", VIOLET, "⚡"), ("Map_btn_xuanzhan02", BLUE, "⚔"), ("Map_btn_xuanzhan03", RED, "⚔"),
                           ("head_crown", "#8a6218", "♛"), ("head_skull", GREY, "☠"), ("head_help", BLUE, "?"), ("head_clock", NIGHT, "◷"),
                           ("head_build", AMBER, "⚒"), ("head_flag", RED, "⚑"), ("head_shield", BLUE, "♜"), ("head_star", GREEN, "★"),
                           ("head_face", GREY, "☺"), ("head_plus", RED, "+"), ("head_gift", AMBER, "❖")]:
    medal(name, color, glyph)
for name, color in [("main_zhuangtai_bg_1", GREEN), ("main_zhuangtai_bg_3", BLUE), ("main_zhuangtai_bg_4", RED), ("head_drop", "#ffffff")]:
    drop(name, color)
picture("head_tool", (64, 64), lambda d, w, h: sign(d, w, h, "⚒", INK, 0.9), mips=True)
picture("head_tail", (32, 20), lambda d, w, h: d.polygon([(0, 0), (w, 0), (w / 2, h)], "#ffffff"))
glow = Image.new("RGBA", (96, 96), "#ffffff00")
ImageDraw.Draw(glow).ellipse([18, 18, 78, 78], "#ffffff")
pictures.save("heads/head_glow.png", glow.filter(ImageFilter.GaussianBlur(8)))

# Two callers write "+", "," and "-" in two ways.
GLYPHS = {c: c for c in "0123456789.kmbt+-"} | {"z": "+", "d": ",", "f": "-"}
INKS = {":r": ("#ff5a48", "#4a0a04"), ":g": ("#7cf060", "#0c3a08"), ":y": ("#ffc838", "#4a2a00"), ":bg": ("#b8ffb0", "#0c3a20")}
CELL = 48, 64
atlas, codes = Image.new("RGBA", (1024, 4 * CELL[1])), []
for row, (tag, (color, edge)) in enumerate(INKS.items()):
    for column, (code, glyph) in enumerate(GLYPHS.items()):
        x, y = column * (CELL[0] + 2), row * CELL[1]
        font = ImageFont.truetype(FONTS + "-Bold.ttf", 42 if glyph in "m+" else 56)
        ImageDraw.Draw(atlas).text((x + CELL[0] / 2, y + 53), glyph, color, font, anchor="ms", stroke_width=4, stroke_fill=edge)
        codes.append({"value": tag + code, "sprite": "head_numbers.png", "part": [x, atlas.height - y - CELL[1], *CELL]})
pictures.save("heads/head_numbers.png", atlas)
kit.write("heads/HeadNumbers.prefab", thing(ImageFont={"data": codes}))


def box(x=0, y=0, width=0, height=0, pivot=(0.5, 0.5)):
    return {"position": [x, y, 0], "size": [width, height], "pivot": pivot}


def off(made):
    return made | {"active": False}


def text(name, rect=None, size=24, color=INK, words="", edge="#000000a0", bold=False, **more):
    outline = {"Outline": {"effectColor": edge, "effectDistance": [1.2, -1.2]}} if edge else {}
    return node(name, rect or box(0, 0, 60, 30), Text={"text": words, "font": "Fonts/Main.ttf", "fontSize": size, "alignment": CENTRE, "color": color,
                "fontStyle": int(bold), "raycastTarget": False, "horizontalOverflow": 1, "verticalOverflow": 1}, **outline, **more)


def image(name, rect, sprite, *children, color="#ffffff", sliced=False, hit=False, **more):
    return node(name, rect, *children, LazyLoadImage={"spriteName": sprite + ".png", "type": int(sliced), "color": color, "raycastTarget": hit}, **more)


def sized(width, height):
    return {"LayoutElement": {"preferredWidth": width, "preferredHeight": height}}


FREE = {"LayoutElement": {"ignoreLayout": True}}


def icon(name, sprite, size, *children, **more):
    return image(name, box(0, 0, size, size), sprite, *children, **sized(size, size), **more)


def group(kind, name, *children, at=None, sprite=None, pad=(0, 0), spacing=6, **more):
    """A row or a column. With `at` it stands by itself, as large as what it holds."""
    more[kind + "LayoutGroup"] = {"padding": {"left": pad[0], "right": pad[0], "top": pad[1], "bottom": pad[1]}, "spacing": spacing, "childAlignment": CENTRE, "childControlWidth": True,
                                  "childControlHeight": True, "childForceExpandWidth": False, "childForceExpandHeight": False}
    if at:
        more["ContentSizeFitter"] = {"horizontalFit": 2, "verticalFit": 2}
    return image(name, at or box(), sprite, *children, sliced=True, **more) if sprite else node(name, at or box(), *children, **more)


def row(name, *children, **more):
    return group("Horizontal", name, *children, **more)


def column(name, *children, **more):
    return group("Vertical", name, *children, **{"spacing": 4} | more)


def plate(name, *children, sprite="head_card", pad=(14, 4), **more):
    return row(name, *children, sprite=sprite, pad=pad, **more)


def card(name, *children, sprite="head_card", **more):
    return column(name, *children, sprite=sprite, pad=(16, 8), **more)


def hanging(y=0):
    return box(0, y, pivot=(0.5, 1))


def standing(y=0):
    return box(0, y, pivot=(0.5, 0))


def bar(name, width, height, color, *children, y=0, well="#0a0f1ed0", sprite="head_bar", value=1):
    parts = [node("FillRect", fill(2, 2, 2, 2), image("Fill", fill(), sprite, color=color, sliced=True)), *children]
    slider = {"Slider": {"fillRect": "./FillRect/Fill", "interactable": False, "value": value}} | sized(width, height)
    rect = box(0, y, width, height)
    return image(name, rect, "head_bar", *parts, color=well, sliced=True, **slider) if well else node(name, rect, *parts, **slider)


def level(name, label, sprite="Map_bg_lv02", size=40):
    return icon(name, sprite, size, text(label, fill(), size // 2))


def tween(style, start, end, seconds, delay=0):
    return {"style": style, "from": start, "to": end, "duration": seconds, "delay": delay}


POPS = {"TweenScale": tween("OnShow", [0.5, 0.5, 1], [1, 1, 1], 0.15)}


def banner(size):
    return node("ItemAllianceItem", box(0, 0, size, size), *(image("ImgLog" + part, fill(), "head_glow") for part in ("Pattern", "Frame", "Icon")),
                off(node("EffectShape", box())), off(node("FlagEffectNode", box())), **sized(size, size))


def speech(name, *children):
    return node("Root", box(), image("Tail", box(0, 2, 26, 16), "head_tail", color="#fbf4e2"),
                plate(name, *children, at=standing(8), sprite="head_speech", pad=(18, 10)), **POPS)


def widget(name, *children, **more):
    """Out of sight until it is first placed. A "./" in a field begins at its own node."""
    def resolve(part, path):
        for fields in part.get("components", {}).values():
            fields.update({key: path + value[2:] for key, value in fields.items() if isinstance(value, str) and value.startswith("./")})
        for child in part.get("children", []):
            resolve(child, path + child["name"] + "/")
    made = node(None, box(0, -9000), *children, **more)
    resolve(made, "")
    kit.write(f"heads/{name}.prefab", made)


DARK = {"color": "#3a2c14", "edge": None}

# Castles, mines and monsters.
widget("UI-3DBuildingName", column(
    "Root",
    plate("Controlsize", row("ImageLevel", level("ImgBackLevel", "TxtLevel")),
          row("ImgBackName", text("TxtName", size=26), image("ImgMiddle", box(0, 24, 24, 24), "head_star", **FREE), pad=(6, 0)),
          off(row("ImageService", plate("ImgbgService", text("TxtService", size=18), sprite="map_bg_server", pad=(10, 5)))),
          sprite="Map_bg_mingzi", pad=(4, 2), spacing=2),
    off(row("e_ImgTime", plate("ImgBackTime", icon("Clock", "head_clock", 26), text("e_TxtTime", size=20)))),
    off(row("e_IronBloodRank", plate("e_bgNO123", icon("e_iconplace", "list_icon_1", 30), text("e_TxtPlace", size=20, color=GOLD)),
            plate("e_bgNormal", text("e_TxtPlace", size=20)))),
    off(row("e_CrossServiceRC", plate("e_Intruder", text("e_TxtIntruder", size=20), sprite="Map_bg_red"),
            plate("e_ExpeditionaryForce", text("e_TxtExpeditionaryForce", size=20), sprite="Map_bg_blue"))),
    off(row("e_CrossServiceRC_Traget", plate("bg", icon("e_img", "head_flag", 26), text("e_traget", size=20)))), at=hanging(-26)))
widget("UI-3DResourceLV", plate("ImgResourceLV", text("e_TxtLV", size=22), at=hanging(-24), sprite="Map_bg_mingzi", pad=(13, 4)))
widget("UI-3DIronBlood_Buff", row("e_BuffContent", off(row("Template", icon("e_iconBuff", "map_icon_bomb", 56))), at=standing(190)))
widget("UI-3DTimes", plate("TimeArea", icon("Icon", "head_shield", 28), text("e_txt_time", size=22), at=standing(140), sprite="Map_bg_blue"))
widget("UI-3DMonsterName", node(
    "Root", box(),
    icon("Imgmark", "head_level_monster", 40, off(image("ImgBossBg", box(0, 30, 28, 28), "head_crown")), text("Text", box(0, 0, 40, 30), 20),
         off(plate("e_ImgNameBg", text("TxtName"), at=hanging(-22), sprite="Map_bg_mingzi_red"))),
    off(icon("LodIcon", "head_skull", 48)),
    node("HpProgress", box(0, -72), bar("Hp", 150, 20, "#f0503c"), text("value", size=17))))
widget("UI-3DFamousCityBOSS", node(
    "Root", box(),
    node("BaseInfo", box(), plate("ImgBackName", level("ImgBackLv", "e_TxtLv", "Map_bg_lv_red"),
                                  text("e_TxtName"), at=hanging(-20), sprite="Map_bg_mingzi_red", pad=(8, 2))),
    off(icon("LodIcon", "head_skull", 48)), node("HP", box(0, -82), bar("e_CommonJindutiao", 170, 22, "#f0503c", text("e_TxtHP", size=18)))))
invader = plate("ImgBackName", text("e_TxtName"), sprite="Map_bg_mingzi_red")
widget("UI-3DBoss-invade-Name", column("Image", invader, plate("ImgBackTime", icon("Clock", "head_clock", 26), text("e_TxtTime", size=20)), at=hanging(-30)))
widget("UI-3DBoss-invade-Rally", column(
    "Image", invader, off(plate("ImgBackTime", text("e_TxtRally", size=20), text("e_TxtTime", size=20))),
    off(plate("ImgBackProtect", text("e_TxtProtect", size=20), sprite="Map_bg_blue")), row("e_imgRally", icon("e_imgIcon", "head_flag", 44)), at=hanging(-30)))

# Alliances.
widget("UI-3DHeadHoldStrongResource", plate("Root", banner(44), text("TxtName", size=28), at=hanging(-20), sprite="Map_bg_mingzi"))
widget("UI-3DAllianceSmallName", node("Root", box(), row("Controlsize", plate("ImgBackName", banner(34), text("TxtName"), sprite="Map_bg_mingzi", pad=(10, 3)),
                                                         at=hanging(-20))), off(image("BuildIcon", box(0, 110, 52, 52), "head_build")))
widget("UI-3DAllianceTrap",
       node("Root", box(), node("Imgmark", box(), plate("e_ImgNameBg", text("TxtName"), at=hanging(-20), sprite="Map_bg_mingzi")), off(icon("LodIcon", "head_skull", 52))),
       column("e_Content", plate("e_StateArea", text("e_txtState", size=20), text("e_txtTime", size=20)),
              plate("e_NameArea", text("e_txtName", size=20), text("e_txtPos", size=20, color=PALE)), at=hanging(-62)))

# From afar.
widget("UI-LODCommonIcon", icon("ImgIcon", "head_glow", 48), off(image("BG", box(24, -24, 30, 30), "Map_bg_lv02", text("Info", fill(), 16))))
widget("UI-LOD3Leader", image("Mark", box(0, 62, 40, 40), "head_crown"))
widget("UI-LOD3Alliance", node("Root", box(34, 34), banner(40)))

# Battles.
widget("UI-3DBattleArmyHp", node(
    "Root", box(),
    node("HpInfo", box(0, 10) | {"scale": [0.42, 0.42, 1]}, image("Background_def", box(0, 0, 60, 28), "march_battle_numbg4", sliced=True),
         image("Background_atk", box(0, 0, 60, 28), "march_battle_numbg3", sliced=True), text("Damage", size=16)),
    node("HpProgress", box(), bar("HpBack", 60, 11, "#fff0c0"), bar("Hp", 60, 11, "#ffffff", well=None, sprite="march_battle_red_fill")),
    image("e_img_Robot", box(0, 24, 60, 28), "march_battle_numbg3", text("value", size=16), sliced=True)))
widget("UI-BuildAtkDefInfo", node("Root", box(0, 40), node("BtnArea", box(), node("BtnGroup", box(), *(
    node(side, box(), image("e_BtnBg", box(0, 170, 64, 78), sprite, text("Sign", box(0, 19, 40, 20), 18, words=glyph), text("e_text", box(0, -3, 40, 30), 26)))
    for side, sprite, glyph in [("Atk", "main_zhuangtai_bg_4", "⚔"), ("Def", "main_zhuangtai_bg_3", "♜")])))))
widget("UI-3DHeadCityStrongHoldTotal", bar("Hp", 220, 20, "#f0b040", y=150))
widget("UI-3DSubUnitHp", node("HeadHP", box(), node(
    "HpArea", box(), bar("Hp", 84, 13, "#fff0c0"),
    node("HpFill", box(0, 0, 80, 9), LazyLoadImage={"spriteName": "head_bar.png", "type": 3, "fillMethod": 0, "color": "#58d060", "raycastTarget": False}),
    bar("MainMp", 84, 9, "#f0c040", y=-11), node("HpSelectEffect", box()), node("HpDieEffect", box()))), off(icon("Die", "head_skull", 36)))
widget("UI-3DSubUnitName", row("Root", level("LvArea", "TxtLevel", "main_bg_level_player", 32), text("TxtName"),
                               off(icon("ImgStatus", "head_glow", 30, icon("StatusIcon", "head_star", 26))), off(icon("ImgHeroDie", "head_skull", 30)), at=standing(10)))


def glyphs(name, rect, size, **more):
    """At once: without its pictures, a number would show their codes."""
    return node(name, rect, LazyImageLoader={"imageFontName": "HeadNumbers.prefab", "syncLoad": True}, AdvancedText={
        "font": "Fonts/Main.ttf", "fontSize": size, "alignment": CENTRE, "raycastTarget": False, "horizontalOverflow": 1, "verticalOverflow": 1}, **more)


def rising(style="Once"):
    return {"CanvasGroup": {}, "TweenPosition": tween(style, [0, 20, 0], [0, 210, 0], 1.9), "TweenAlpha": tween(style, 1, 0, 0.6, 1.3),
            "TweenScale": tween(style, [1.6, 1.6, 1], [1, 1, 1], 0.15)}


for name, label, color in [("OwnDamage", "OwnDamage", "#ff6a58"), ("EnemyDamage", "EnemyDamage", "#ffffff"), ("EnemySkillDamage", "EnemySkillDamage", "#ffd040"),
                           ("OwnSkillDamage", "OwnSkillDamage", "#ff8a30"), ("Buff", "Buff", "#80d0ff"), ("DeBuff", "DeBuff", "#d090ff"),
                           ("OwnTreatment", "OwnTreatment", "#80f070"), ("Pinch", "TxtPinch", "#ffb060"),
                           ("EnemySoldierSkillDamage", "EnemySkillDamage", "#ffe8a0"), ("TowerDamage", "EnemySkillDamage", "#ffa0a0"),
                           ("EnemyDamage_Single", "EnemyDamage", "#ffffff"), ("Buff_Single", "Buff", "#80d0ff"), ("DeBuff_Single", "DeBuff", "#d090ff"),
                           ("ExtraDamage", "OwnTreatment", "#ffb060"), ("ImageFont", "OwnTreatment", GOLD)]:
    widget("UI-3D" + name, text(label, size=34, color=color, edge="#000000", bold=True, **rising()))
for name, label in [("EnemySkillDamage_Single", "EnemySkillDamage"), ("OwnSkillDamage_Single", "OwnSkillDamage"), ("OwnTreatment_Single", "OwnTreatment"),
                    ("OwnShield", "OwnTreatment")]:
    widget("UI-3D" + name, glyphs(label, box(0, 0, 400, 50), 34, **rising()))
widget("UI-3DKillStreak_Single", node("EffectNode", box(0, 40)), text("TxtTips", size=36, color=GOLD, edge="#401000", bold=True, **rising("ControlShow")))
for name, size, color in [("UI_3DKillStreak_001", 220, "#ffb040a0"), ("UI_Alliance_Main_Item_NodeEffectHalo", 120, "#ffe0a080")]:
    kit.write(f"heads/{name}.prefab", image(None, box(0, 0, size, size), "head_glow", color=color))


def clips(colour, faded, moved, *kinds, lasts=1.3):
    """Numbers rise higher in a report than on the map."""
    def keys(*pairs):
        return [{"time": time, "value": [*value, 0, 0, 0][:4]} for time, value in pairs]
    for kind in kinds:
        rise = 40 if kind else 70
        kit.write(f"heads/Anim_ImageFont_{kind}{colour}.asset", {"AnimationClip": {"wrap": "ClampForever", "tracks": [
            {"path": faded, "kind": "Alpha", "keys": keys((0, [1]), (lasts * 0.7, [1]), (lasts, [0]))},
            *({"path": path, "kind": "AnchoredPosition", "keys": keys((0, [x, 0]), (0.25, [x, rise * 0.6]), (1.3, [x, rise]))} for path, x in moved.items())]}})
    names = [f"Anim_ImageFont_{kind}{colour}" for kind in kinds]
    return {"Animation": {"clips": [{"name": name, "clip": name + ".asset"} for name in names], "playAutomatically": False, "alwaysAnimate": True}}


# Those of one army come in rows, a quarter of a second apart: were they to rise, they would cross.
widget("UI-3DBattleFontRed", node("OwnTreatment", box(), glyphs("Info", box(0, 0, 400, 50), 29), CanvasGroup={}),
       text("OwnDamage", size=34, color="#ff6a58", edge="#000000", bold=True, **rising()), **clips("Red", "OwnTreatment", {}, "", lasts=0.6))
widget("UI-3DBattleFontGreen", node("Rise", box(), glyphs("OwnTreatment", box(0, 0, 400, 50), 34), CanvasGroup={}),
       **clips("Green", "Rise", {"Rise": 0}, "", "World_"))
widget("UI-3DBattleFontOrange", node("Root", box(), icon("Image", "head_flag", 44), glyphs("OwnTreatment", box(0, 0, 400, 50), 40), CanvasGroup={},
                                     **clips("Orange", "", {"Image": -90, "OwnTreatment": 0}, "", "World_")))

# Cities. A holder is named in a bright blue or a deep red.
SIDED = {"bold": True, "edge": None}
widget("UI-3DFamousCityName",
       column("State",
              column("e_LayoutHelp", off(card("e_Tips", text("e_Txt_BlackList", size=20, **DARK), sprite="head_speech"))),
              card("e_Protect", row("Line", text("e_TxtOccupy", **SIDED), text("e_TxtTime", color=GOLD), off(icon("e_BtnHelp", "head_help", 34, hit=True, Button={})))),
              plate("e_boss_OLD", icon("e_ImgBoss_OLD", "head_skull", 44), text("e_TxtBoss_OLD"), pad=(14, 8)),
              card("e_power", row("Line", icon("e_Imgpower", "head_flag", 30), text("e_TxtPower")),
                   bar("e_CommonJindutiao", 280, 26, "#e0a030", text("e_TxtPowerTime", size=19))),
              card("e_def", row("Line", icon("e_Imgdef", "head_shield", 30), text("e_TxtDef", **SIDED)), bar("e_CommonJindutiaoGreen", 280, 18, "#58d060"),
                   bar("e_CommonJindutiaoRed", 280, 18, "#f0503c"), text("e_TxtDefTime", size=20, color=GOLD)),
              row("ItemDeclare", icon("e_Img_declare", "Map_btn_xuanzhan03", 64, image("e_img_add", box(26, 24, 28, 28), "head_plus"), hit=True)),
              at=standing(26)),
       node("BaseInfo", box(), plate("ImgBackName", level("e_ImgBackLv", "e_TxtLv", "head_level_gold"), icon("e_ImgMAX", "head_crown", 40), text("e_TxtName", size=28),
                                     at=box(), sprite="Map_bg_grey", pad=(12, 3), hit=True)))
server = off(plate("e_Service", text("e_TxtService", size=18), sprite="map_bg_server_red", pad=(10, 5)))
widget("UI-3DRayolCityName",
       column("State",
              card("e_occupy", text("e_TxtUnion", **SIDED), *(bar("e_CommonJindutiao" + name, 320, 28, color, text("e_TxtPowerTime" + name, size=19))
                                                     for name, color in [("Green", "#3ca848"), ("Blue", "#3a88e0"), ("Red", "#d84434")])),
              plate("e_State", icon("e_imgTime", "head_clock", 28), text("e_TxtOccupy", size=22)), off(icon("e_Lod4Img", "head_crown", 72)), at=standing(28)),
       plate("e_ImgBackName", icon("e_Img", "head_crown", 44), text("e_TxtName", size=30), server, at=box(), sprite="Map_bg_grey", pad=(12, 3)))
widget("UI-3DRoyalCityPylon", row("e_Content", plate("e_StateArea", text("e_txtTime", size=22, **SIDED)), at=standing(22)),
       plate("e_ImgNameBg", text("e_TxtName"), server, at=box(), sprite="Map_bg_grey"))

# Bubbles.
widget("UI-3DHeadCollectionStatus", image("ImgBackDi", box(0, 46, 120, 120), "head_glow", TweenScale=tween("Loop", [0.8, 0.8, 1], [1.15, 1.15, 1], 1.2)),
       image("ImgBack", box(0, 40, 64, 78), "main_zhuangtai_bg_1"), image("ImgIcon", box(0, 47, 38, 38), "head_tool"))
widget("UI-3DCaveAward", image("Imgback", box(0, 110, 64, 78), "head_drop"), image("ImgPro", box(0, 110, 60, 60), "head_gift"),
       bar("HeroProgress", 110, 16, "#f0c040", y=66, value=0),
       image("BtnDialog", box(0, 100, 110, 100), "head_bar", color="#ffffff00", hit=True, Button={}))
words = text("TxtName", size=26, **DARK)
widget("UI-3DHeadHoldMirrorPVP", speech("ImgBackName", icon("Image", "head_face", 48), words))
widget("UI-3DHeadHoldMirrorTips", speech("ImgBackName", words))
widget("UI-3DHeadHoldBossInvadeTips", speech("ImgBackName", icon("Sign", "head_flag", 34), words))

# Those of the hot-update half.
widget("UI-HeadCard", node("Root", box(), image("Tail", box(0, 2, 26, 16), "head_tail", color="#52648a"),
                           plate("Board", node("Face", box(0, 0, 48, 48), **sized(48, 48)),
                                 column("Lines", text("Title", color=GOLD), text("Note", size=19, color=PALE), spacing=0), at=standing(8), pad=(14, 8), spacing=10), **POPS))
widget("UI-HeadTag", column("Root", plate("Plate", text("Title", size=21), pad=(12, 3)), bar("Bar", 96, 13, "#ffffff"), at=standing(18), spacing=2))
widget("UI-HeadPin", image("Root", box(0, 22, 40, 48), "head_drop", text("Title", box(0, 5, 30, 30), 20, edge="#00000060"), **POPS))
widget("UI-HeadBattle", column("Root", text("Title", size=22, color=GOLD), row("Bars", bar("Attackers", 110, 14, "#f0503c"), bar("Defenders", 110, 14, "#4aa8ff")),
                               at=standing(), sprite="head_card", pad=(14, 8)),
       image("Watch", box(0, 34, 260, 70), "head_bar", color="#ffffff00", hit=True, Button={}))
widget("UI-HeadBeacon", row("Root", icon("Sign", "head_skull", 30), bar("Bar", 90, 14, "#f0503c", value=0.7), at=box()))
kit.write("heads/UI-HeadPointer.prefab", node(None, box(0, -9000) | {"anchorMin": [0, 0], "anchorMax": [0, 0]},
                                              image("Mark", box(0, 0, 28, 16), "head_tail", color=GOLD)))
kit.write("heads/HeadFace.prefab", node(None, box(), image("Face", fill(), "head_star", TweenRotation=tween("PingPong", [0, 0, -12], [0, 0, 12], 0.8))))
kit.write("heads/UI-Heads.prefab", screen(*(node(name, fill(), Canvas={}, GraphicRaycaster={}) for name in
                                            "Static LowDynamic Dynamic InCityBottom InCity InCityTop StoryUI CardBattleHP CardBattleHum".split()), order=1))

picture("head_arrows", (64, 32), lambda d, w, h: d.polygon([(w * x, h * y) for x, y in [(0.1, 0), (0.5, 0), (0.9, 0.5), (0.5, 1), (0.1, 1), (0.5, 0.5)]], "#ffffff"),
        wrap="repeat", mips=True)
kit.write("heads/HeadLine.mat", {"shader": "effect", "values": {"_BaseMap": "head_arrows.png", "_USpeed": -1.5}})
kit.write("heads/HeadLine.prefab", thing(LineRenderer={"materials": ["HeadLine.mat"], "useWorldSpace": True, "textureMode": "Tile"}))
