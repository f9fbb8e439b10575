"""All maps. Barriers build up: few, then many, then somebody with a name."""
from maps import Area, Map

WIDE = dict(width=1920)
CAPTOR = 'brute initState=3 initStateParam=42030001;11;12;13;14'

MAPS = {
    # towns
    40010001: Map('town', Area(width=2880),
        people=[(44000001, 330, 120), (44000003, 800, 130), (44000002, 1240, 125), (44000004, 1700, 120),
            (44000005, 2230, 125)],
        portals=[(46000011, 2790, 80), (46000001, 60, 80)]),
    40010002: Map('temple', Area(width=2880), people=[(44000006, 980, 125)], portals=[(46000002, 60, 80)]),

    # the opening: on a boat
    41000200: Map('ferry', Area('4 pirate', width=1440), Area('faceless', width=1440, boss='faceless')),

    # the first chapter
    41000201: Map('ridge', Area('3 bandit'), Area('4 bandit', '2 bandit, archer'), Area('leader', boss='leader')),
    41000202: Map('camp', Area('4 bandit, archer'), Area(', '.join([CAPTOR] * 3)), Area('4 brute, 2 archer')),
    41000203: Map('hall', Area('4 brute', '3 archer', **WIDE), Area('biao', boss='biao', **WIDE)),
    41000204: Map('graves', Area('4 soldier'), Area('4 soldier', '3 lantern'), Area('captain', boss='captain')),
    41000205: Map('cloister', Area('5 soldier'), Area('4 lantern, 2 redeye'), Area('2 captain')),
    41000206: Map('pagoda', Area('6 soldier', '4 lantern', **WIDE), Area('mother', boss='mother', **WIDE)),
    41000207: Map('pass', Area('4 tiger'), Area('5 guard, 2 bowman'), Area('officer', boss='officer')),
    41000208: Map('bridge', Area('6 guard', '3 bowman'), Area('3 tiger'), Area('2 officer')),
    41000209: Map('gate', Area('6 guard, 3 bowman', **WIDE), Area('2 officer', **WIDE), portals=[(46000021, 3700, 80)]),
    410002091: Map('roofs', Area('bull', width=1920, boss='bull')),
}
