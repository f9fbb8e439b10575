#pragma once
#include "net/Schema.h"
#include <unordered_map>

// Finds the schema of a message by its command number, for code that doesn't know the message type: the battle host,
// the test server and the printer of captured frames.
class SchemaCatalogue {
public:
	SchemaCatalogue();

	const Schema *findClientSchema(uint16_t command) const { return find(clientSchemas, command); }
	const Schema *findServerSchema(uint16_t command) const { return find(serverSchemas, command); }

private:
	using Schemas = std::unordered_map<uint16_t, const Schema *>;
	static const Schema *find(const Schemas &schemas, uint16_t command)
	{
		const auto found = schemas.find(command);
		return found == schemas.end() ? nullptr : found->second;
	}
	Schemas clientSchemas, serverSchemas;
};
