"""The gallery's pages of rich texts and of languages."""
import pathlib

from PIL import Image

import kit
from kit import pictures, treasures
from kit.gallery import *
from kit.templates import thing

atlas = Image.new("RGBA", (72 * len(treasures.SHAPES), 64))
for i, name in enumerate(treasures.SHAPES):
    atlas.paste(treasures.treasure(name, 64), (72 * i, 0))
pictures.save("widgets/symbols.png", atlas, mips=True, filter="trilinear")
kit.write("widgets/Symbols.prefab", thing(ImageFont={"data": [{"value": f"[{name}]", "sprite": "symbols.png", "part": [72 * i, 0, 64, 64]}
                                                              for i, name in enumerate(treasures.SHAPES)]}))
kit.write("widgets/DirtWords.txt", "scoundrel\r\nturnip\r\n笨蛋\r\nأحمق\r\n")
for name, file in {"Serif": "DejaVuSerif-Bold", "Sans": "DejaVuSans-Bold"}.items():
    kit.write(f"widgets/Title{name}.ttf", pathlib.Path(f"/usr/share/fonts/truetype/dejavu/{file}.ttf").read_bytes())
    kit.write(f"widgets/Title{name}.ttf.json", {"fallbacks": ["Fonts/Chinese.ttc"]})
    kit.write(f"widgets/Title{name}.asset", {"FontAsset": {"font": f"Title{name}.ttf"}})
FONT, WELL = {"font": "Fonts/Main.ttf", "color": INK}, "#0c1424d0"


def rich(name, rect, align=0):
    return node(name, rect, LazyImageLoader={"imageFontName": "Symbols.prefab", "syncLoad": True},
                AdvancedText=FONT | {"fontSize": 42, "lineSpacing": 1.25, "alignment": align, "underlineColor": "#7fc4ff"})


page("Text",
     *(card(name, name, (i / 3, 0.36), ((i + 1) / 3, 1), rich("Words", fill(32, 24, 32, 92), 2 if name == "Arabic" else 0))
       for i, name in enumerate(["English", "Chinese", "Arabic"])),
     card("Own", "Your own words", (0, 0), (1, 0.36),
          panel("Input", fill(28, -156, 28, 84, low=(0, 1)), label("Hint", fill(24, 0, 24, 0), "Try [gem], <b>tags</b> or a turnip", color="#9fb0c890"),
                node("Text", fill(24, 0, 24, 0), Text=FONT | {"fontSize": 30, "alignment": LEFT, "richText": False}), color=WELL,
                InputField={"textComponent": "Page/Own/Input/Text", "placeholder": "Page/Own/Input/Hint", "characterLimit": 200}),
          rich("Words", fill(52, 16, 52, 168), LEFT)))


def variant(languages, size, spacing):
    return {"ApplicableLanguages": languages, "SizeDelta": [1000, 90], "FontSize": size, "SpacingOptions": spacing, "Alignments": "MiddleCenter"}


page("Language",
     card("Notice", "All of this follows the language", (0, 0), (0.6, 1),
          node("Heading", at((0.5, 1), 0, -110, 1000, 110), LanguageText={"Key": "widgets_title"}, TextLocalize={"Usage": "TitleFont"},
               LazyLoadText={"fontSize": 72, "alignment": CENTRE, "color": GOLD}),
          node("Story", at((0.5, 1), 0, -250, 920, 190), LanguageText={"Key": "widgets_story"},
               FixedSizeText=FONT | {"alignment": CENTRE, "bestFit": True, "minSize": 20, "maxSize": 40, "fontBestFitMode": "Vertical"}),
          label("Guests", at((0.5, 1), 0, -450, 920, 56), size=32, color=PALE, align=CENTRE),
          node("Motto", at((0.5, 1), 0, -530, 1000, 90), LanguageText={"Key": "widgets_motto"}, TextMeshLocalize={"Usage": "TitleFont"},
               LazyLoadTextMesh={"color": "#8fd8a8"},
               TextVariant={"LangVariants": [variant(3, 60, [80, 0, 0, 0]), variant(4, 40, [30, 40, 0, 0]), variant(-1, 56, [0, 60, 0, 0])]}),
          panel("OnlyEnglish", at((0.5, 0), 0, 150, 640, 60), label("Text", fill(), "Only those who read English see this", 26, align=CENTRE),
                color="#2f6e4a", LocalizeControl={"LanguageFlag": 1 << 10}),
          *(button(name, at((0.5, 0), 320 * (i - 1), 40, 300, 80), text)
            for i, (name, text) in enumerate([("English", "English"), ("Chinese", "简体中文"), ("Arabic", "العربية")]))),
     card("Roller", "A title too long for its place", (0.6, 0.68), (1, 1),
          panel("Mask", at((0.5, 0), 0, 56, 660, 100),
                node("Text", fill(20, 0, 20, 0), TextRoller={"m_MaskComponent": "Page/Roller/Mask", "m_Speed": 160},
                     TextMesh=FONT | {"text": "Warden of the Northern Marches, Keeper of the Seven Granaries", "fontSize": 40,
                                      "alignment": CENTRE, "horizontalOverflow": "Overflow"}), color=WELL, RectMask2D={})),
     card("Counter", "A number that counts", (0.6, 0.28), (1, 0.68), image("Coin", at((0, 0.5), 48, -24, 110, 110), "treasure_coin.png"),
          label("Gold", at((0, 0.5), 180, -24, 300, 110), "1200", 72, GOLD, NumberRoller={}),
          button("Collect", at((1, 0.5), -40, -24, 210, 80), "Collect", color=GREEN)),
     card("Spaced", "Letters set apart", (0.6, 0), (1, 0.28),
          label("Text", fill(0, 20, 0, 76), "LONG LIVE THE QUEEN", 36, align=CENTRE, TextSpacing={"Spacing": 10})))
