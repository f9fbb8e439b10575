#pragma once

// The motion of a wheel's pointer. It accelerates for a second, keeps its speed for another, slows down, and finally
// creeps to the given field. Fields are numbered from 1, which lies at 0 degrees.
class WheelSpin {
public:
	static constexpr int FIELDS = 8;
	static constexpr float FIELD = 360.0f / FIELDS;
	static int getFieldAt(float degrees);

	WheelSpin(float from, int field);
	bool tick(double seconds); // called about a hundred times a second; false once the pointer has reached the field

	float getDegrees() const { return angle; }
	float getLastStepDegrees() const { return lastStep; } // degrees moved in the last tick

private:
	float angle;
	const float endAngle;
	double secondsPassed = 0;
	float lastStep = 0;
};
