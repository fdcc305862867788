-- From where an account has been signed in to, signed and not as it is: strangers who try to get in from elsewhere must
-- not use up what its owner needs.
create table auth.known_networks (
  user_id uuid not null references auth.users on delete cascade,
  network text not null,
  seen_at timestamptz not null,
  primary key (user_id, network)
);

-- A code that a stranger asks for doesn't take the place of one that was asked for from such a network. How often a code
-- has been tried is counted with all other attempts.
alter table auth.one_time_tokens
  drop column tries_left,
  add column is_own boolean not null default false,
  drop constraint one_time_tokens_pkey,
  add primary key (user_id, token_type, is_own);
