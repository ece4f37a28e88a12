"""Makes the models, pictures and sounds of the demo's content.

    python3 tools/make-demo-assets             all of them
    python3 tools/make-demo-assets Click Box   those whose names contain one of these

The results are committed; run it only after changing something here. A new file is a function that writes it and a row
in FILES of its module. Music and voices need the packages espeak-ng and sndfile-programs.
"""
import sys
from pathlib import Path

import buildings
import globe
import models
import people
import pictures
import serpent
import sounds
import voices

CONTENT = Path(__file__).resolve().parents[2] / "demo/content/Assets/Res"

MODULES = (models, buildings, globe, people, pictures, serpent, sounds, voices)

parts = sys.argv[1:] or [""]
wanted = [row for module in MODULES for row in module.FILES.items() if any(part in row[0] for part in parts)]
if not wanted:
    sys.exit("No file has that in its name.")
for name, make in wanted:
    file = CONTENT / name
    file.parent.mkdir(parents=True, exist_ok=True)
    make(file)
    print(name)
