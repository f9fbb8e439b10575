#pragma once

// How the pointer of a wheel turns: faster for a second, slower for another, until it creeps on to the field that it is
// meant for. Fields count from 1, which is where the pointer shows at 0 degrees.
class WheelSpin {
public:
	static constexpr int FIELDS = 8;
	static constexpr float FIELD = 360.0f / FIELDS;
	static int fieldAt(float degrees);

	WheelSpin(float from, int field);
	bool tick(double seconds); // about a hundred times a second; false once the pointer stands on its field

	float degrees() const { return at; }
	float step() const { return by; } // of the last tick

private:
	float at;
	const float end;
	double passed = 0;
	float by = 0;
};
