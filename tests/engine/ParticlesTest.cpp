/*
 * Runs particle effects on the test stage: one loaded from a property list and followed until it
 * has ended, and one with an infinite rate whose particle count must stay bounded.
 */
#include "engine/Particles.h"
#include "engine/EngineTest.h"

TEST_F(EngineTest, ParticleEffectReportsWhenItsLastParticleIsGone)
{
	const TestFiles files;
	files.write("sparks.plist",
				"<plist><dict><key>rate</key><string>20</string><key>life</key><string>0.5</string>"
				"<key>duration</key><string>1</string><key>color</key><string>#102030</string></dict></plist>");
	EXPECT_EQ(Particles::load("none.plist"), nullptr);
	const auto sparks = Particles::load("sparks.plist");
	ASSERT_TRUE(sparks);
	EXPECT_EQ(sparks->style.color, (Rgb{16, 32, 48}));
	EXPECT_EQ(sparks->style.endColor, sparks->style.color);
	int ends = 0;
	sparks->onEnd = [&] {
		ends++;
		sparks->remove();
	};
	stage().add(sparks);
	tick(0.1, 9);
	EXPECT_NEAR(sparks->particleCount(), 9, 2);
	// Now 1.6 s have passed, more than the 1 s of emission plus the 0.5 s that the last particle
	// lives.
	tick(0.1, 7);
	EXPECT_EQ(sparks->particleCount(), 0u);
	EXPECT_EQ(ends, 1);
}

TEST_F(EngineTest, InfiniteParticleRateIsLimited)
{
	auto &storm = stage().addNew<Particles>(ParticleStyle{.rate = INFINITY});
	tick(0.1, 3);
	EXPECT_LE(storm.particleCount(), 5000u);
}
