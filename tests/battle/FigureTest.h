#pragma once
#include "battle/show/Graph.h"
#include "config/tables/ResCfg.h"
#include "ui/WidgetTest.h"

// Makes figures from lists of movements, each with its name and its length in seconds, or 0 for a loop.
class FigureTest : public WidgetTest {
protected:
	using Movements = std::vector<std::pair<std::string, double>>;

	// Adds a resource with this id. Each of its movements fires the event "begins" when it starts.
	void addFigureResource(int id, const Movements &movements, const std::string &extraColumns = "")
	{
		std::string list;
		for(auto &[name, length] : movements)
			list += (list.empty() ? "" : ",") + std::string(R"({"name": ")") + name + R"(", "length": )" +
					std::to_string(length ? length : 1) + (length ? "" : R"(, "loop": true)") +
					R"(, "events": [{"name": "begins", "t": 0}]})";
		files.write("armature/" + std::to_string(id) + ".ExportJson",
					R"({"bones": [{"name": "hand"}, {"name": "wenzi"}, {"name": "seat"}], "movements": [)" + list +
						"]}");
		addResourceRow(id, extraColumns);
	}
	void addResourceRow(int id, const std::string &extraColumns = "") // adds a resource whose figure file is missing
	{
		const std::string name = std::to_string(id);
		rows += "[" + name + "]\nresID=" + name +
				"\ntype=2\nscaleX=1\nscaleY=1\nresHeight=100\nbbWidth=60\nbbHeight=90\npath=armature/" + name + "\n" +
				extraColumns + "\n";
		files.write("ini/resources.ini", rows);
		the<ResCfg>().load();
	}

	Graph &addFigure(int resId)
	{
		auto &made = stage().addNew<Graph>(resId);
		made.loadAnimate();
		return made;
	}
	static std::string currentMovement(const Graph &graph)
	{
		return graph.getArmature() ? graph.getArmature()->currentMovement() : "-";
	}

	TestFiles files;

private:
	std::string rows;
};
