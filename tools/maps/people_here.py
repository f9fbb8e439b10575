"""Who stands in maps: short names of monsters, what they say at first sight, and who keeps away."""
WHO = dict(bandit=42000001, archer=42000005, brute=42000011, leader=42000021, biao=42000102, soldier=42000002,
    captain=42000012, lantern=42000003, redeye=42000013, mother=42000103, tiger=42000004, guard=42000006,
    monkey=42000051, drum=42000052, doll=42000053, shield=42000054, cook=42000055, crane=42000056, lion=42000057,
    snake=42000058, corpse=42000059, boar=42000061, ox=42000062, fox=42000063, carp=42000064, bell=42000065,
    umbrella=42000066, cymbals=42000067, toad=42010706, cart=42000764, lamp=42000718,
    bowman=42000007, officer=42000017, bull=42000101, barricade=42000041, pirate=42000031, faceless=42990204)
FAR = {'drum', 'fox', 'archer', 'lantern', 'redeye', 'bowman'}
# lines in the registry's inBattleDialog
TAUNT = dict(leader=1, biao=2, captain=3, mother=4, officer=5, bull=6, faceless=15, bandit=31, archer=32, brute=33,
    pirate=34, soldier=35, lantern=36, guard=37, bowman=38)
