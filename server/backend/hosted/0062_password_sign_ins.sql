-- A password that was set in an account of Google or Apple opened it, but the account didn't know of this way in.
insert into auth.identities (user_id, provider, provider_id, identity_data, created_at, updated_at)
  select id, 'email', id::text,
    jsonb_build_object('sub', id, 'email', email, 'email_verified', true, 'phone_verified', false), created_at, updated_at
  from auth.users where encrypted_password is not null
  on conflict (provider, provider_id) do nothing;
