-- One role owns the database and makes all that is new in it, whoever the server logs in as. So what a new table or
-- function is open to has to be told for this role: until now a superuser has run the migrations.
alter default privileges in schema public grant all on tables to service_role;
alter default privileges in schema public grant all on sequences to service_role;
alter default privileges in schema public grant all on functions to service_role;
alter default privileges revoke execute on functions from public;

-- The server hands over what others have made before it runs any migration.
drop function migrations.hand_over();
