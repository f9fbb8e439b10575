#!/usr/bin/python3
"""Writes the pictures in the project's README.md, from the screens that the last ./check has drawn."""
import subprocess
from pathlib import Path
from PIL import Image, ImageOps

ROOT = Path(__file__).resolve().parents[2]
WHOLE, SMALL = (1136, 640), (568, 320)
PICTURES = {
    'title': ('login_account_1136', WHOLE), 'fight': ('fight', SMALL), 'town': ('scene_town', SMALL),
    'demon': ('demon_fight_1136', SMALL), 'festival': ('magpie_flies_1136', SMALL),
}

for name, (screen, size) in PICTURES.items():
    picture = ROOT / f'docs/{name}.png'
    drawn = Image.open(ROOT / f'build/check/screens/{screen}.png').convert('RGB')
    ImageOps.fit(drawn, size, Image.LANCZOS, centering=(0.5, 0.8)).save(picture)
    subprocess.run(['pngquant', '--force', '--ext', '.png', '--speed', '1', '--strip', picture], check=True)
