#!/usr/bin/python3
"""Writes the small pictures of the project's first page, of screens that the last ./check has drawn."""
import subprocess
from pathlib import Path
from PIL import Image, ImageOps

ROOT = Path(__file__).resolve().parents[2]
CARDS = {'fight': 'fight', 'town': 'scene_town', 'demon': 'demon_fight_1136', 'festival': 'magpie_flies_1136'}

for name, screen in CARDS.items():
    card = ROOT / f'docs/{name}.png'
    drawn = Image.open(ROOT / f'build/check/screens/{screen}.png').convert('RGB')
    ImageOps.fit(drawn, (568, 320), Image.LANCZOS, centering=(0.5, 0.8)).save(card)
    subprocess.run(['pngquant', '--force', '--ext', '.png', '--speed', '1', '--strip', card], check=True)
