#!/usr/bin/python3
"""Writes the lists of the files in res/: assets, json_png, manifest and armature/armatures.filelist. If a file has
changed, the third number of the revision increases, and the file is listed with this new number."""
import argparse
import hashlib
import json
import re
import zlib
from pathlib import Path
from xml.etree import ElementTree

RES = Path(__file__).parent.parent / 'res'
ARMATURE, MAP, ASSETS = RES / 'armature', RES / 'map', RES / 'assets'
LEFT_OUT = ASSETS, RES / 'game.ini', RES / 'platform.ini'  # never updated, because every package has its own settings
FIRST_REVISION = '1.1.20443'

# Download groups of skeletal animations, by first and last id. Everything else is in the first group.
GROUPS = [(30901, 30917, 700),         # the sacred weapons' skills
          (42000912, 42000916, 4),     # figures that only appear on maps of later chapters. A small package doesn't
          (42001002, 42001013, 4),     # contain them; it offers to download them before the player enters such a map
          (42001102, 42001103, 4)]


def download_group(name):
    """`name` is a file of a skeletal animation. The sheet's name has one digit more than the animation's id."""
    number, ending = re.match(r'(\d*)(.*)', name).groups()
    if number and ending != '.ExportJson':
        number = number[:-1]
    return next((tag for first, last, tag in GROUPS if first <= int(number or 0) <= last), 1)


def listed_files():
    """All files that an update can replace. The list `assets` and its signature aren't part of the list."""
    return sorted((path for path in RES.rglob('*')
                   if path.is_file() and path.suffix not in ('.md', '.sig') and path not in LEFT_OUT),
                  key=lambda path: path.relative_to(RES.parent).as_posix().encode())


def read_previous_list(since):
    """The revision in the previous list, and the revision number and checksum of each file by path."""
    previous_list = since or ASSETS
    text = previous_list.read_text() if since or ASSETS.exists() else ''
    rows = re.findall(r'\["(.+?)"\]=\{size=\d+,rev=(\d+),crc=(\d+)', text)
    revision = re.search(r'revision="(.+?)"', text)
    if since and not revision:
        raise SystemExit(f'{since} is not a list of resources. Pass the `assets` file of a published version.')
    return revision and revision[1], {path: (int(rev), int(crc)) for path, rev, crc in rows}


def next_revision(revision):
    major, minor, number = revision.split('.')
    return f'{major}.{minor}.{int(number) + 1}'


def write_assets(since):
    revision, previous_files = read_previous_list(since)
    files = {path.relative_to(RES.parent).as_posix(): path.read_bytes() for path in listed_files()}
    checksums = {path: zlib.crc32(content) for path, content in files.items()}
    if not revision:
        revision = FIRST_REVISION
    elif checksums != {path: crc for path, (_, crc) in previous_files.items()}:
        revision = next_revision(revision)

    rows = []
    for path, content in files.items():
        file_revision, previous_checksum = previous_files.get(path, (0, None))
        if checksums[path] != previous_checksum:
            file_revision = int(revision.split('.')[2])
        tag = download_group(Path(path).name) if path.startswith('res/armature/') else 1
        digest = hashlib.sha256(content).hexdigest()
        rows.append(f'["{path}"]={{size={len(content)},rev={file_revision},crc={checksums[path]},tag={tag},'
                    f'sha256="{digest}"}},\n')
    ASSETS.write_text('return {\nfiles={\n' + ''.join(rows) + f'}},\npkg_type=1,\nrevision="{revision}",\n}}\n')
    print(revision, len(rows), 'files')


def numbered(values):
    return '{' + ','.join(f'[{place}]="{value}"' for place, value in enumerate(values, 1)) + '}'


def by_number(name):
    return len(name), name


def column(table, key):
    """The values of one key in an INI table, by section."""
    sections = re.split(r'^\[(\w+)\]', (RES / 'ini' / table).read_text('utf-8'), flags=re.M)[1:]
    found = ((name, re.search(rf'^{key}=(\S+)', body, re.M)) for name, body in zip(sections[::2], sections[1::2]))
    return {name: value[1] for name, value in found if value}


def with_attached(armatures):
    """The given skeletal animations and all others that are attached to their bones."""
    found, waiting = set(), set(armatures)
    while waiting:
        armature = waiting.pop()
        path = ARMATURE / f'{armature}.ExportJson'
        if armature in found or not path.exists():
            continue
        found.add(armature)
        for bone in json.loads(path.read_text())['bones']:
            waiting |= {str(display['armature']) for display in bone.get('displays', []) if 'armature' in display}
    return sorted(found, key=by_number)


def scene_row(path, looks):
    """Lists what a map needs: pictures of its backgrounds and tiles, and the skeletal animations of its figures.
    `looks` contains the animations by object group and name of the object."""
    root = ElementTree.parse(path).getroot()
    images = {image.get('source') for image in root.iter('image')}
    armatures = set()
    for group in root.iter('objectgroup'):
        names = {thing.get('name', '') for thing in group.iter('object')}
        if re.fullmatch(r'bg\d', group.get('name', '')):
            images |= {name + '.png' for name in names}
        armatures |= {look for name in names for look in looks.get(group.get('name'), {}).get(name, [])}
    return f'["{path.stem}"]={{armature={numbered(with_attached(armatures))},image={numbered(sorted(images))}}},\n'


def write_scenes(armatures):
    resources = {id: path.removeprefix('armature/') for id, path in column('resources.ini', 'path').items()
                 if path.startswith('armature/')}
    monsters, npcs = ({name: [resources[res]] for name, res in column(table, 'res_id').items() if res in resources}
                      for table in ('monster.ini', 'npc.ini'))
    looks = {'monster': monsters, 'npc': monsters | npcs, 'objs': {id: [path] for id, path in resources.items()}}
    tags = ''.join(f'["{id}"]={download_group(id + ".ExportJson")},\n' for id in armatures)
    scenes = ''.join(scene_row(path, looks) for path in sorted(MAP.glob('*.tmx')))
    (RES / 'manifest').write_text('return {\narmature_tag={\n' + tags + '},\nscenes={\n' + scenes + '},\n}\n')


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument('--since', type=Path, metavar='FILE',
                        help='the `assets` file of the last published version, whose revision is continued '
                             '(default: the one in res/)')
    since = parser.parse_args().since
    armatures = sorted((path.stem for path in ARMATURE.glob('*.ExportJson')), key=by_number)
    (ARMATURE / 'armatures.filelist').write_text(''.join(f'{id}.ExportJson\n' for id in armatures))
    sheets = {id: numbered([f'{id}0.png'] if (ARMATURE / f'{id}0.png').exists() else []) for id in armatures}
    (RES / 'json_png').write_text('return {\n' + ''.join(f'["{id}"]={its},\n' for id, its in sheets.items()) + '}\n')
    write_scenes(armatures)
    write_assets(since)


main()
