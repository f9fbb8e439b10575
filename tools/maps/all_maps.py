"""All maps. A barrier usually begins with a few monsters, continues with many, and ends with a boss."""
from maps import Area, Map, Still, read_wave, tag, thing
from people_here import WHO
from roads import Road, Slope

WIDE = dict(width=1920)


def half_aim(wave):
    """Every second monster of the wave attacks the lamp that the hero guards, the others attack the hero."""
    names = [name for name, _ in read_wave(wave)]
    return ', '.join(name + ' AIM' if i % 2 == 0 else name for i, name in enumerate(names))


GUARDS = [[half_aim(wave) for wave in night.split(' / ')] for night in (
    '4 guard / 5 doll / 5 monkey, drum / 6 corpse, fox / 6 snake, 2 fox / 7 shield, fox / 7 carp, 2 fox / '
    '8 umbrella, 2 fox / 8 ox, 2 fox / 6 broom, 2 ox, 2 fox',
    '6 umbrella / 7 sled / 7 broom, 2 fox / 8 villager / 8 quilt, 2 fox / foreman, 7 broom / 8 pedlar, 2 fox / '
    'broker, 7 pedlar / 8 sleeper, 2 fox / 3 foreman, 7 sleeper / 3 snorer, 7 sleeper / 2 taxman, 8 sleeper',
    '6 pedlar / 7 sleeper / foreman, 6 pedlar / 7 rider / 8 rider / taxman, 6 rider / 8 helper / 9 rider / '
    'aunt, 7 helper / 9 helper / 8 apprentice / 2 taxman, 7 rider / 9 apprentice / 2 aunt, 7 apprentice / '
    'taxman, 2 aunt, 7 apprentice')]
ASSAULT = ['%d %s' % (4 + n // 4, who) for n, who in enumerate(
    'boar monkey ox lion cymbals fox snake carp sled tiger rider'.split())] + ['bull, 4 tiger']
CAPTOR = 'brute initState=3 initStateParam=42030001;'
TOWER = [Area(*waves.split(' / '), width=1920, boss=boss) for waves, boss in (
    ('4 doll / 3 doll', None), ('3 doll, monkey / 3 drum', None), ('4 corpse / 2 monkey, 2 corpse', None),
    ('4 snake / 3 drum, 2 doll', None), ('4 tiger / biao, 3 tiger', 'biao'),
    ('4 shield / 3 snake, 3 crane', None), ('5 boar / 3 crane, 2 umbrella', None), ('5 carp / 4 umbrella', None),
    ('4 lantern falls, 3 fox / 4 cymbals, 2 fox', None), ('4 umbrella, 2 bell / mother2, 4 cymbals', 'mother2'),
    ('5 quilt / 5 quilt, 2 pedlar', None), ('6 villager / 4 sled, 3 pedlar', None), ('4 sled, 3 ox / 5 pedlar, lion', None),
    ('6 quilt leaps, 2 pedlar / 6 pedlar, 2 broom', None), ('4 sleeper / noface, 3 pedlar', 'noface'),
    ('7 sleeper / 4 rider, 3 pedlar', None), ('4 rider / 4 rider, helper', None), ('4 lion stands, 3 rider / 5 helper', None),
    ('4 helper, apprentice / 3 rider, 3 helper', None), ('4 apprentice / bull2, 3 apprentice', 'bull2'))]

MAPS = {
    # towns
    40010001: Map('town', Area(width=2880),
        people=[(44000001, 330, 120), (44000002, 660, 125), (44000003, 950, 130), (44000004, 1700, 120),
            (44000005, 2230, 125)],
        portals=[(46000011, 2790, 80), (46000001, 60, 80)],
        extra=tag('objectgroup', '\n' + thing('statue', 2530, 140), name='guildbattle_statue')
        # birds, and lanterns that swing below the eaves
        + tag('objectgroup', '\n' + thing('2402', 0, 500, dict(layer='bg', id=1)) + ''.join(thing('2401', x, y) for x, y in
            ((312, 378), (1366, 358), (2644, 376))) + thing('2401', 1014, 358, dict(flipX=1)), name='objs')),
    40010002: Map('temple', Area(width=2880), people=[(44000006, 980, 125)], portals=[(46000011, 2790, 80), (46000002, 60, 80)]),

    # The opening fight on a boat. The first two pirates stand where the tutorial lets the hero walk to.
    41000200: Map('ferry', Area('pirate atkGuideID=1 @.63, pirate atkGuideID=2 @.73', '3 pirate boards', width=1440),
        Area('faceless falls @.6', width=1440, boss='faceless')),

    # The first chapter. Each barrier has an idea of its own.
    # The thug drops his club, which helps the hero against the bandits who jump from the trees.
    41000201: Map('ridge', Area('thug atkGuideID=1 dropGuideID=3, 2 bandit'), Area('2 bandit, archer', '5 bandit leaps'),
        Area('leader leaps @.6, 2 bandit', boss='leader')),
    # The hero breaks a fence and frees merchants.
    41000202: Map('camp', Area('2 bandit, 2 archer stands @.9, 2 bandit @.8', fence=.62),
        Area(', '.join(CAPTOR + lines for lines in ('11;12;13;14', '0;0;13;0', '0;0;0;14'))), # "0": silent, so that only one of them speaks at a time
        Area('3 brute, 2 archer stands, 2 brute boards')),
    # The robbers sleep until the hero hits them.
    41000203: Map('hall', Area('6 brute asleep', '3 archer', **WIDE),
        Area('biao falls @.5, 2 brute asleep', boss='biao', **WIDE)),
    # The soldiers revive as long as a lantern is left.
    41000204: Map('graves', Area('soldier again dialogID=39, soldier again, lantern'),
        Area('2 soldier again, 2 lantern', '2 soldier appears @.1, lantern'),
        Area('captain falls @.6, 2 soldier again', boss='captain')),
    # The hero escorts a novice. Monsters attack from behind and from the ceiling.
    41000205: Map('cloister', Area('4 soldier', '3 soldier appears @.06, soldier'),
        Area('4 lantern falls', '2 redeye, 2 lantern falls'),
        Area('captain dialogID=7, captain appears @.1 dialogID=0'), people=[(42030002, 420, 80, {'npcType': 1})]),
    # The monsters jump down from the upper floors.
    41000206: Map('pagoda', Area('2 soldier', '3 soldier leaps', '3 lantern falls', **WIDE),
        Area('mother falls @.5, lantern, lantern reviveDuration=15', boss='mother', **WIDE)),
    # Tigers come out of the grass. The guards stand still until the hero hits them.
    41000207: Map('pass', Area('tiger', '3 tiger boards'), Area('5 guard stands, 2 bowman stands'),
        Area('officer mountId=42000803, 2 guard', boss='officer')),
    # A new wave arrives every few seconds, even if the last one isn't defeated.
    41000208: Map('bridge', Area('3 guard', '2 guard, 2 bowman', '3 guard', monWaveTimer=8),
        Area('2 tiger', '2 guard, 2 bowman stands', 'officer dialogID=8, officer dialogID=0')),
    # The guards jump from the wall.
    41000209: Map('gate', Area('2 guard, 3 guard @.85', '4 guard leaps, 2 bowman', fence=.5, **WIDE),
        Area('2 officer', **WIDE),
        portals=[(46000021, 3700, 80)]),
    410002091: Map('roofs', Area('bull @.4', width=1920, boss='bull')),

    # The second chapter.
    # Sleds race along their tracks. The hero can step aside and let them pass instead of fighting them.
    41000301: Map('sweep', Area('3 broom, villager'),
        Area('2 sledge initState=4 initOrient=right', '3 sledge initOrient=right', '3 sledge initOrient=left',
            '3 sledge initOrient=left', monWaveTimer=4), Area('foreman, 2 broom')),
    # Somebody sleeps below each quilt.
    41000302: Map('bazaar', Area('3 bed asleep, pedlar'), Area('5 bed asleep, pedlar'),
        Area('broker, pedlar, 2 bed asleep')),
    # After the first fight the road scrolls past the hero, until it ends where the boss waits.
    41000303: Slope('slope', 700, Area('3 pedlar, villager'), Area('3 pedlar boards, 2 broom boards'), 'boxes load boxes',
        'spill boxes load sled', 'load spill boxes sled'),
    410003032: Map('slope', Area('baiwu @.5, 2 pedlar', width=1920, boss='baiwu')),
    # Waves arrive on a timer, and so does a friend who helps the hero. The leader comes with the last wave.
    41000304: Map('vigil', Area('3 villager, broom'), Area('3 villager', '3 broom, villager', '3 pedlar', '2 broom, 2 pedlar',
        'first, 3 villager', monWaveTimer=14)),
    # The second area is won as soon as the snorer is defeated.
    41000305: Map('bunks', Area('4 villager', '2 villager, 2 broom'),
        Area('8 sleeper asleep, snorer asleep @.75', width=1920, oneForAll=WHO['snorer'])),
    # The hero can use the boss's flags as spears.
    41000306: Map('beacon', Area('guan @.5', width=1920, boss='guan')),
    # Riders charge across the screen and can only be hit where they stop to strike. The first two start out of sight.
    41000307: Map('geese', Area('2 charge mountId=42000803 @.95'), Area('2 charge mountId=42000803, 2 crossbow'),
        Area('taxman, 2 rider')),
    # The hero has the shadow's body, and the townspeople throw presents.
    41000308: Map('street', Area('3 helper'), Area('2 helper', '3 helper'), Area('aunt, 2 helper')),
    # The quilts revive as long as the boss isn't defeated.
    41000309: Map('quilts', Area('4 apprentice', '3 apprentice'),
        Area('laowen @.6, 4 quilt reviveDuration=8', boss='laowen', width=1920)),

    # Elite and experience barriers use the same places again, but without stories.
    # This time the robbers only pretend to sleep.
    41010101: Map('hall', Area('4 brute dozes, 2 boar dozes', '3 archer, boar', **WIDE),
        Area('biao falls @.5, 2 boar dozes', boss='biao', **WIDE)),
    # The five soldiers at the end revive together, but only after the last of them is defeated.
    41010102: Map('graves', Area('4 soldier, 3 corpse', '3 corpse appears @.1'),
        Area('5 doll falls', '3 corpse appears @.1, 3 drum'),
        Area('captain falls @.6, 5 soldier reviveDuration=3 reviveGroupID=1', boss='captain')),
    # Umbrellas float down the stairs.
    41010103: Map('pagoda', Area('3 doll', '3 umbrella falls', '4 redeye', **WIDE),
        Area('mother2 falls @.5, 3 redeye again', boss='mother2', **WIDE)),
    # A flag blocks the bridge, and carps jump out of the river.
    41010104: Map('bridge', Area('flag isBlocking=true @.6, 3 guard, 2 guard @.85', '4 carp boards'),
        Area('3 crane falls', '2 bowman stands, 2 guard'),
        Area('officer, officer mountId=42000803', boss='officer')),
    # The general of the gate has called monsters of all kinds.
    41010105: Map('gate', Area('2 ox, 2 guard @.85', '3 guard leaps, 2 bowman', fence=.5, **WIDE),
        Area('2 officer, 2 cymbals leaps', **WIDE),
        portals=[(46000021, 3700, 80)]),
    410101052: Map('roofs', Area('bull falls @.5, 2 cymbals again', width=1920, boss='bull')),
    # the three bosses of the second chapter again
    41010106: Map('slope', Area('4 pedlar', '3 pedlar boards'), Area('baiwu falls @.5, 2 bed asleep', boss='baiwu')),
    41010107: Map('beacon', Area('first, 3 villager'), Area('guan falls @.5, 2 broom again', boss='guan')),
    41010108: Map('quilts', Area('5 apprentice'), Area('laowen @.6, 4 quilt reviveDuration=6', boss='laowen')),
    41020101: Map('ridge', Area('6 bandit', '6 bandit, 2 archer', width=1920), Area('3 monkey, 6 bandit', width=1920)),
    41020102: Map('camp', Area('6 brute', '4 brute, 4 archer', width=1920), Area('cook, 6 brute', width=1920)),
    41020103: Map('pass', Area('6 tiger', '6 guard', width=1920), Area('2 lion, 4 shield', width=1920)),
    41020104: Map('cloister', Area('6 soldier', '6 lantern', width=1920), Area('2 bell, 4 doll', width=1920)),
    41020105: Map('hall', Area('6 boar', '4 fox', width=1920), Area('2 ox, 4 boar', width=1920)),

    # The tower. The monsters get stronger with every floor, and every fifth floor has a boss.
    **{5001001 + i: Map('hall' if i < 10 else 'pagoda', floor) for i, floor in enumerate(TOWER)},
    # The hero guards a lamp against waves of monsters.
    **{5003001 + i: Map(place, Area(*GUARDS[i], width=1920), people=[(42000718 + i, 960, 80, {'npcType': 2})])
        for i, place in enumerate(('temple', 'vigil', 'beacon'))},
    # Trials: a toad that drops coins, a cart to escort, and waves to survive. Each has three levels.
    **{5004001 + 10 * i: Map('cave', Area(toad, width=1920)) for i, toad in enumerate(('toad', 'silver', 'gold'))},
    **{5004002 + 10 * i: Map('pass', Area(*waves, width=1920), people=[(42000764, 700, 80, {'npcType': 2})])
        for i, waves in enumerate((
            ('4 bandit AIM, 2 archer AIM', '4 brute AIM', '5 bandit AIM, 2 archer AIM', '4 brute AIM, 2 archer AIM',
            '4 boar AIM, 2 fox AIM'),
            ('4 boar AIM, 2 fox AIM', '4 villager AIM, 2 broom AIM', '5 broom AIM', '3 sled AIM, 3 quilt AIM',
            '4 pedlar AIM, 2 broom AIM'),
            ('4 quilt AIM, 2 pedlar AIM', '4 sleeper AIM, 2 pedlar AIM', '3 rider AIM, 2 helper AIM', '4 helper AIM',
            '4 apprentice AIM, rider AIM')))},
    **{5004003 + 10 * i: Map('arena', Area(*waves, width=1920)) for i, waves in enumerate((
        ('4 shield', '3 carp, 2 umbrella', '2 ox, 2 cymbals'), ('4 umbrella, 2 fox', '5 broom, villager', '4 quilt, 2 pedlar',
        '5 pedlar', 'foreman, 4 broom'), ('5 pedlar', '5 sleeper, 2 quilt', '4 rider, 2 apprentice', '5 helper',
        'taxman, 4 apprentice')))},
    # team dungeons, expedition, abyss
    5005001: Map('market', Area('6 doll, 2 lantern', '4 redeye, 2 drum', **WIDE), Area('2 umbrella, fox, 2 corpse', **WIDE)),
    5005002: Map('wreck', Area('6 pirate, 2 snake', '4 carp', **WIDE), Area('2 carp, 3 snake', **WIDE)),
    5006001: Map('march', Area(width=1920)), 5006002: Map('desert', Area(width=1920)),
    5007001: Map('crypt', Area('6 doll', '4 corpse, 2 bell', **WIDE), Area('2 lion, 4 doll', **WIDE)),
    5007002: Map('abyss', Area('4 umbrella, 2 fox', '4 crane', **WIDE), Area('2 ox, 4 shield', **WIDE)),

    # Courses of the runner. After the last lap, some of the laps are repeated.
    5002001: Road('ridge', 700, 'free free row', 'row fence oil', 'rise cart row', 'gate fall chest', 'fence oil cart',
        'row gate rise boar', 'charm fall oil_behind', 'cart fence chest boar'),
    5002002: Road('temple', 880, 'free free gate', 'fence cart oil', 'rise gate chest', 'charm row fence boar',
        'oil_behind cart gate', 'gate gate oil boar', 'cart fence rise', 'charm chest oil_behind boar'),

    # The battle for two flags. A team's flag can be attacked once its two stone lamps are destroyed.
    5000004: Map('arena', Area(width=1920), extra=tag('objectgroup', '\n' + ''.join(
        thing(who, 960 - side * far, 108, dict(initOrient='right', extra_param='camp=%d,team_3v3_attack_seq=%d' % (camp, place)))
        for camp, side, lamp, flag in ((1, 1, 42000914, 42000913), (2, -1, 42000915, 42000916))
        for place, (who, far) in enumerate(((lamp, 330), (lamp, 580), (flag, 830)), 1)), name='monster')),

    # Maps of duels and battles, without monsters: the server or the game mode adds the fighters.
    **{id: Map('arena', Area(width=1920)) for id in (5000005, 5000009, 5000013, 5000098, 5000099)},
    5000000: Map('lists', Area(width=4032), reaches=4032), # a joust, with a long run-up
    5000003: Map('lake', Area(width=1920)),
    **{id: Map('summit', Area(width=1920)) for id in (5000014, 5000015, 5000016, 5000017)},
    5000001: Map('graves', Area(width=1920)), 5000002: Map('abyss', Area(width=1920)),
    5000006: Map('pass', Area(width=1920)), 5000007: Map('gate', Area(width=1920)),
    5000008: Map('pass', Area(width=2880)), 5000010: Map('cave', Area('gold @.42', width=1920)),
    5000011: Map('hall', Area(width=1920)), 5000012: Map('cave', Area(width=1920)),
    5000027: Map('gate', Area(*ASSAULT, width=1920)),

    # The hunt for candy boxes: six thieves with small boxes and one with a big box.
    50040001: Map('market', Area('2 candythief, 2 beggar', '2 candythief leaps, 3 beggar', '2 candythief boards, 2 beggar',
        'sweettooth appears @.5, 2 beggar', width=1920)),

    410002041: Still('arena', 1440, 120),    # background of the finger-guessing game
}
