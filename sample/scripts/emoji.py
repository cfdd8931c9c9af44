"""The emoji and signs that the other fonts lack. The second font has the newest ones too, drawn in squares."""
import subprocess

import kit

for name, font, characters in [("Emoji.ttf", "truetype/ancient-scripts/Symbola_hint.ttf", "20E3,2300-2BFF,1F1E6-1FAFF"),
                               ("NewEmoji.otf", "opentype/unifont/unifont_upper.otf", "1F6D3-1F6FF,1F7E0-1F7F0,1F900-1FAFF")]:
    subprocess.run(["hb-subset", f"/usr/share/fonts/{font}", "--no-hinting", f"--unicodes={characters}",
                    f"--output-file={kit.path(f'builtin/Fonts/{name}')}"], check=True)
