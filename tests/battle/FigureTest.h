#pragma once
#include "battle/show/Graph.h"
#include "config/tables/ResCfg.h"
#include "ui/WidgetTest.h"

// Makes figures from lists of movements, each with its name and its length in seconds, or 0 for a loop.
class FigureTest : public WidgetTest {
protected:
	struct Movement {
		std::string name;
		double seconds; // 0 for a loop
	};

	// Adds a resource with this id. Each of its movements fires the event "begins" when it starts.
	void addFigureResource(int id, const std::vector<Movement> &movements, const std::string &extraColumns = "")
	{
		std::string movementList;
		for(const Movement &movement : movements) {
			const bool isLoop = movement.seconds == 0;
			if(!movementList.empty())
				movementList += ",";
			movementList += R"({"name": ")" + movement.name + R"(", "length": )";
			movementList += std::to_string(isLoop ? 1 : movement.seconds);
			if(isLoop)
				movementList += R"(, "loop": true)";
			movementList += R"(, "events": [{"name": "begins", "t": 0}]})";
		}
		files.write("armature/" + std::to_string(id) + ".ExportJson",
					R"({"bones": [{"name": "hand"}, {"name": "wenzi"}, {"name": "seat"}], "movements": [)" +
						movementList + "]}");
		addResourceRow(id, extraColumns);
	}
	void addResourceRow(int id, const std::string &extraColumns = "") // adds a resource whose figure file is missing
	{
		const std::string name = std::to_string(id);
		resourceRows += iniRow(id, {{"resID", name},
									{"type", "2"},
									{"scaleX", "1"},
									{"scaleY", "1"},
									{"resHeight", "100"},
									{"bbWidth", "60"},
									{"bbHeight", "90"},
									{"path", "armature/" + name}});
		resourceRows += extraColumns + "\n";
		files.write("ini/resources.ini", resourceRows);
		the<ResCfg>().load();
	}

	Graph &addFigure(int resId)
	{
		auto &figure = stage().addNew<Graph>(resId);
		figure.loadAnimate();
		return figure;
	}
	static std::string currentMovement(const Graph &graph)
	{
		return graph.getArmature() ? graph.getArmature()->currentMovement() : "-";
	}

	// A row for the file of a table.
	static std::string iniRow(int id, const std::vector<std::pair<std::string, std::string>> &columns)
	{
		std::string text = "[" + std::to_string(id) + "]\n";
		for(auto &[key, value] : columns)
			text += key + "=" + value + "\n";
		return text;
	}

	TestFiles files;

private:
	std::string resourceRows;
};
