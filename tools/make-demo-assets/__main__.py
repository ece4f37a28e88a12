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

for name, make in [row for module in MODULES for row in module.FILES.items()]:
    if len(sys.argv) > 1 and not any(part in name for part in sys.argv[1:]):
        continue
    file = CONTENT / name
    file.parent.mkdir(parents=True, exist_ok=True)
    make(file)
    print(name)
