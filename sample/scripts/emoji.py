"""The emoji and signs that the other fonts lack: a third of a font that holds much else."""
import subprocess

import kit

subprocess.run(["hb-subset", "/usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf", "--no-hinting",
                "--unicodes=20E3,2300-2BFF,1F1E6-1FAFF", f"--output-file={kit.path('builtin/Fonts/Emoji.ttf')}"], check=True)
